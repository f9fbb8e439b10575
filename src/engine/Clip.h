#pragma once
#include "engine/Node.h"

// Shows its children only where its stencil would be drawn, or, inverted, only elsewhere. Without a stencil they show
// whole.
class Clip : public Node {
public:
	explicit Clip(std::shared_ptr<Node> stencil = nullptr, bool inverted = false);
	void setStencil(std::shared_ptr<Node> to);

protected:
	void drawAll(Painter &painter, const Transform &world) override;

private:
	std::shared_ptr<Node> stencil;
	bool inverted;
};

// Shows its children only within its content box.
class ClipBox : public Node {
public:
	explicit ClipBox(Size size) { setSize(size); }

protected:
	void drawAll(Painter &painter, const Transform &world) override;
	bool clipsAway(Vec2 world) const override { return !holds(world); }
};
