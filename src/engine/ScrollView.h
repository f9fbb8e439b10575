#pragma once
#include "engine/Clip.h"

// Shows a part of a larger content, which can be dragged. After a drag the content glides on. If it is dragged beyond
// its edge, it springs back. At offset 0 the lower left corner of the content is visible, at minOffset() its upper
// right corner. Small arrows mark the sides where the content continues.
class ScrollView : public Node {
public:
	enum class ScrollDirection { across, down, both };
	explicit ScrollView(Size view = {}, ScrollDirection direction = ScrollDirection::down);

	Node &container() { return *content; } // add the nodes of the content to it
	void setContainer(std::shared_ptr<Node> to);
	void setViewSize(Size to);
	void setContentSize(Size to);
	Size viewSize() const { return size(); }

	Vec2 offset() const { return content->position(); }
	void setOffset(Vec2 to); // without animation; calls onScroll at once
	void scrollTo(Vec2 newOffset, double seconds);
	Vec2 minOffset() const;
	void stopScrolling(); // also stops a scrollTo
	bool isAutoScrolling() const { return autoScrolls; } // whether a scrollTo is under way
	bool isGliding() const { return glides; }

	void setDraggable(bool to) { draggable = to; }
	void setBounces(bool to) { bounces = to; }
	// Whether the current touch has dragged the content or stopped a fast glide. This is still true when the nodes in
	// the content get the end of the touch, so they can tell a drag from a tap.
	bool wasDragged() const { return movedByTouch; }
	// Whether the node is in a scroll view that is being dragged. If so, the touch isn't a tap on the node.
	static bool isInDraggedView(const Node &node);

	std::function<void()> onScroll; // called on each change of the offset

protected:
	void onLeaveStage() override;
	virtual void onOffsetChanged();
	virtual void onDragBegan() {}
	virtual void onReleased(bool /*dragged*/) {}

private:
	void beginTouch();
	void dragBy(Vec2 distance);
	void endTouch();
	void measureSpeed(double seconds);
	void stepGlide(double dt);
	Vec2 limitToDirection(Vec2 movement) const;
	Vec2 clampOffset(Vec2 offset) const;
	void applyOffset(Vec2 offset);

	const ScrollDirection scrollDirection;
	std::shared_ptr<ClipBox> clip;
	std::shared_ptr<Node> content;
	bool draggable = true, bounces = true, movedByTouch = false, glides = false, autoScrolls = false;
	Vec2 speed; // units a second
	Vec2 dragged; // distance dragged since the speed was last measured
};
