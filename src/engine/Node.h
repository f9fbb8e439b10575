#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

class Action;
class Painter;
struct TouchHandlers;
class TouchListener;

// A thing on the stage: it has a place in its parent, children, and may show something.
//
// Children are placed from the lower left corner of their parent's content box and drawn by depth, equal depths in the
// order of their attachment; a negative depth lies behind the parent itself. A removed node leaves the tree at once but
// lives until the end of the tick, so anything may be removed inside its own callback.
class Node : public std::enable_shared_from_this<Node> {
public:
	Node();
	virtual ~Node();
	Node(const Node &) = delete;
	Node &operator=(const Node &) = delete;

	std::string name;
	int tag = 0;

	// Place and shape
	Vec2 position() const { return at; }
	virtual void setPosition(Vec2 to);
	void setPosition(float x, float y) { setPosition(Vec2{x, y}); }
	void setX(float x) { setPosition(Vec2{x, at.y}); }
	void setY(float y) { setPosition(Vec2{at.x, y}); }
	float scaleX() const { return xScale; }
	float scaleY() const { return yScale; }
	void setScale(float both) { setScale(both, both); }
	virtual void setScale(float x, float y);
	float rotation() const { return turn; }
	void setRotation(float degrees);
	void setSkewY(float degrees);
	Size size() const { return content; }
	virtual void setSize(Size to);
	Vec2 anchor() const { return hold; }
	void setAnchor(Vec2 to);

	// Colour and opacity act on the node alone, unless it passes its opacity on to its children.
	Rgb color() const { return tint; }
	virtual void setColor(Rgb to) { tint = to; }
	int opacity() const { return alpha; }
	virtual void setOpacity(int to) { alpha = std::clamp(to, 0, 255); }
	void passOpacity(bool on) { passesOpacity = on; }
	bool visible() const { return shown; }
	virtual void setVisible(bool to) { shown = to; }
	bool visibleInTree() const; // this node and everything above it

	// Family
	Node *parent() const { return above; }
	void add(std::shared_ptr<Node> child, double depth = 0, int withTag = 0);
	template <class T, class... Args> T &make(Args &&...args)
	{
		auto child = std::make_shared<T>(std::forward<Args>(args)...);
		T &made = *child;
		add(std::move(child));
		return made;
	}
	double depth() const { return order; }
	void setDepth(double to); // also puts the node in front of others of its depth
	void remove(); // ends its actions and callbacks, and those of all below it
	void removeAll();
	void moveInto(Node &newParent, double depth = 0); // keeps everything running
	std::vector<Node *> children() const; // in drawing order; a copy, so removing while walking it is fine
	Node *child(int withTag) const;
	// One that a layout must have here. What a damaged one lacks is stood in for by a node that nobody sees.
	template <class T = Node> T &part(int withTag)
	{
		for(auto &kid : kids)
			if(T *its = kid->tag == withTag ? dynamic_cast<T *>(kid.get()) : nullptr)
				return *its;
		T &standIn = make<T>();
		standIn.tag = withTag;
		standIn.setVisible(false);
		return standIn;
	}
	Node *find(const std::string &withName) const; // anywhere below, depth first
	template <class T> T *find(const std::string &withName) const { return dynamic_cast<T *>(find(withName)); }

	// Spaces
	Transform toParent() const;
	Transform toWorld() const;
	Vec2 worldOf(Vec2 here) const { return toWorld().apply(here); }
	Vec2 fromWorld(Vec2 world) const { return toWorld().inverse().apply(world); }
	// Lays another map between the node's own place and its parent, as a bone does with what hangs on it.
	void mount(const Transform &on);
	virtual Rect bounds() const { return {0, 0, content.width, content.height}; } // the content box in its own space
	Rect box() const; // the content box in the parent's space, scale included
	bool holds(Vec2 world) const; // whether a point of the world lies on the content box
	// Whether a finger here touches the node: it holds the point, and nothing above it is hidden or clips the point
	// away.
	bool touchedAt(Vec2 world) const;

	// Draws the node and all below it, as if its parent had this place and passed on nothing.
	void drawOn(Painter &painter, const Transform &parentWorld = {}) { visit(painter, parentWorld, 255); }

	// Life on the running stage
	bool running() const { return onStage; }
	std::function<void()> onEntered, onLeft;

	// Actions run while the node is on the running stage, also when it is hidden.
	Action &run(std::unique_ptr<Action> action, int withTag = 0);
	void stopTagged(int actionTag);
	void stopActions();
	bool acting() const;
	bool actionStopped() const; // for actions: whether the one that runs now has just been stopped

	// One callback a frame, before all timers and actions; lower priorities first. A second one replaces the first.
	void everyFrame(std::function<void(double dt)> call, int priority = 0);
	void stopEveryFrame() { everyFrame(nullptr); }

	// What somebody keeps with this node, one of each type, as long as the node lives.
	template <class T> T &extra()
	{
		std::shared_ptr<void> &slot = extraSlot(typeid(T));
		if(!slot)
			slot = std::make_shared<T>();
		return *static_cast<T *>(slot.get());
	}

	// See Touch.h. The listener lives as long as the node, or until it is dropped; off the stage it hears nothing.
	TouchListener &listen(TouchHandlers handlers);
	void drop(TouchListener &listener);

protected:
	virtual void entered() {}
	virtual void settled() {} // after that, once no fade to this stage is under way
	virtual void left() {}
	virtual void cleaned() {} // removed for good
	virtual void update(double) {} // once a tick on the running stage, for nodes that called `animates`
	virtual void draw(Painter &, const Transform &) {}
	// Draws the children behind, the node and the children in front; clipping nodes wrap it.
	virtual void drawAll(Painter &painter, const Transform &world);
	virtual bool clipsAway(Vec2 /*world*/) const { return false; } // whether its children can't be touched there
	void animates(bool on);
	void forget(); // actions, callbacks, listeners and extras
	// A child that this node draws itself, in its own `draw`, with `drawChild`.
	void drawMyself(Node &child) { child.drawnByParent = true; }
	void drawChild(Node &child, Painter &painter, const Transform &world);
	void drawChild(Node &child, Painter &painter, const Transform &world, int passedOpacity);

	int shownOpacity() const { return worldAlpha; } // with its ancestors' share

private:
	friend class Theatre;
	friend class TouchDispatcher;

	void visit(Painter &painter, const Transform &parentWorld, int parentAlpha);
	void drawKids(Painter &painter, const Transform &world, size_t from, size_t to);
	void enter();
	void leave();
	void clean();
	void settle();
	void detach();
	void orphan();
	void sort();
	size_t firstInFront();

	Node *above = nullptr;
	std::vector<std::shared_ptr<Node>> kids;
	double order = 0;
	bool unsorted = false;
	Vec2 at;
	Vec2 hold;
	Size content;
	float xScale = 1, yScale = 1, turn = 0, skew = 0;
	Transform mounting;
	mutable Transform cached;
	mutable bool moved = true;
	Rgb tint;
	int alpha = 255, worldAlpha = 255;
	bool passesOpacity = false, shown = true, onStage = false, atRest = false, drawnByParent = false;

	std::shared_ptr<void> &extraSlot(std::type_index type);

	struct Running; // what few nodes have: actions, the callback a frame, touch listeners, extras
	std::unique_ptr<Running> active;
	Running &activity();
};

// A call that outlives whom it is for, a node or whatever else is shared, but then does nothing: for delayed calls,
// requests and listeners.
template <class Whom, class Call> auto whileAlive(Whom &whom, Call call)
{
	return [held = whom.weak_from_this(), call = std::move(call)](auto &&...args) {
		if(const auto alive = held.lock())
			call(args...);
	};
}
