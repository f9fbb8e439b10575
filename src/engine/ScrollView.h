#pragma once
#include "engine/Clip.h"

// A window on a larger content that is dragged, glides and springs back. Offset 0 shows the content's lower left
// corner; the most negative y shows its top. A small arrow stands on each edge
// beyond which the content goes on.
class ScrollView : public Node {
public:
	enum class Way { across, down, both };
	explicit ScrollView(Size view = {}, Way way = Way::down);

	Node &container() { return *content; }
	void setContainer(std::shared_ptr<Node> to);
	void setViewSize(Size to);
	void setContentSize(Size to);
	Size viewSize() const { return size(); }

	Vec2 offset() const { return content->position(); }
	void setOffset(Vec2 to); // at once, and tells it at once
	void moveOffset(Vec2 to, double seconds);
	Vec2 minOffset() const;
	void stopGlide(); // also a move under way
	bool moving() const { return moves; } // in code, by `moveOffset`
	bool gliding() const { return glides; }

	void setDraggable(bool to) { draggable = to; }
	void setBounces(bool to) { bounces = to; }
	// Whether this touch has dragged the content; still true when what lies on it hears the touch end.
	bool touchMoved() const { return movedByTouch; }
	static bool drags(const Node &node); // whether a view that the node lies on is dragged: then it isn't tapped

	std::function<void()> onScroll; // each change of the offset

protected:
	void left() override;
	virtual void scrolled();
	virtual void dragBegan() {}
	virtual void letGo(bool /*dragged*/) {}

private:
	void begin();
	void drag(Vec2 by);
	void release();
	void measure(double dt);
	void glide(double dt);
	Vec2 along(Vec2 way) const;
	Vec2 inside(Vec2 offset) const;
	void put(Vec2 offset);

	const Way way;
	std::shared_ptr<ClipBox> clip;
	std::shared_ptr<Node> content;
	bool draggable = true, bounces = true, movedByTouch = false, glides = false, moves = false;
	Vec2 speed; // units a second
	Vec2 dragged; // by the finger since the last tick
};
