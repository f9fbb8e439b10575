#pragma once
#include "engine/Node.h"

// Shows its children only where the stencil node would be visible, or with `inverted` only where it wouldn't. Without a
// stencil the children aren't clipped.
class Clip : public Node {
public:
	explicit Clip(std::shared_ptr<Node> stencil = nullptr, bool inverted = false);
	void setStencil(std::shared_ptr<Node> newStencil);

protected:
	void drawWithChildren(Painter &painter, const Transform &world) override;

private:
	std::shared_ptr<Node> stencil;
	bool inverted;
};

// Shows its children only within its content box.
class ClipBox : public Node {
public:
	explicit ClipBox(Size size) { setSize(size); }

protected:
	void drawWithChildren(Painter &painter, const Transform &world) override;
	bool clipsChildrenAt(Vec2 world) const override { return !containsPoint(world); }
};
