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

// An element of the node tree on the stage. It has a position in its parent, may have children and may draw something.
//
// A node's content box has the node's size. Positions count from the lower left corner of the parent's content box.
// Children are drawn in order of depth, and children with equal depths in the order in which they were added. Children
// with a negative depth are drawn behind their parent. A removed node leaves the tree at once but is destroyed only at
// the end of the tick, so a callback may remove its own node.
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

	// Colour and opacity apply to this node only. After passOpacity(true) the opacity applies to its children, too.
	Rgb color() const { return tint; }
	virtual void setColor(Rgb to) { tint = to; }
	int opacity() const { return alpha; }
	virtual void setOpacity(int to) { alpha = std::clamp(to, 0, 255); }
	void passOpacity(bool on) { passesOpacity = on; }
	bool visible() const { return shown; }
	virtual void setVisible(bool to) { shown = to; }
	bool visibleInTree() const; // whether the node and all its ancestors are visible

	// Parent and children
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
	void setDepth(double to); // also moves the node in front of its siblings with the same depth
	void remove(); // also stops the actions and frame callbacks of the node and its descendants
	void removeAll();
	void moveInto(Node &newParent, double depth = 0); // changes the parent; actions and callbacks keep running
	std::vector<Node *> children() const; // in drawing order; a copy, so children may be removed while iterating
	Node *child(int withTag) const;
	// Returns the child with this tag and type, for children that the layout must contain. If the child is missing, an
	// invisible placeholder is added, so callers need no null check.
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
	Node *find(const std::string &withName) const; // searches all descendants, depth first
	template <class T> T *find(const std::string &withName) const { return dynamic_cast<T *>(find(withName)); }

	// Coordinates
	Transform toParent() const;
	Transform toWorld() const;
	Vec2 worldOf(Vec2 here) const { return toWorld().apply(here); }
	Vec2 fromWorld(Vec2 world) const { return toWorld().inverse().apply(world); }
	// Sets an additional transform between this node and its parent. Figures use it to attach nodes to their bones.
	void mount(const Transform &on);
	virtual Rect bounds() const { return {0, 0, content.width, content.height}; } // the content box in its own space
	Rect box() const; // the content box in the parent's space, scale included
	bool holds(Vec2 world) const; // whether a point in world coordinates lies in the content box
	// Whether a touch at this point hits the node: the content box contains the point, the node and its ancestors are
	// visible, and no ancestor clips the point away.
	bool touchedAt(Vec2 world) const;

	// Draws the node and its descendants with this parent transform, without the opacity of its ancestors.
	void drawOn(Painter &painter, const Transform &parentWorld = {}) { visit(painter, parentWorld, 255); }

	// Behaviour on the running stage
	bool running() const { return onStage; }
	std::function<void()> onEntered, onLeft;

	// Actions run while the node is on the running stage, even if it is hidden.
	Action &run(std::unique_ptr<Action> action, int withTag = 0);
	void stopTagged(int actionTag);
	void stopActions();
	bool acting() const;
	bool actionStopped() const; // for use in actions: whether the current action was stopped during its own step

	// Sets a callback for every frame. It runs before all timers and actions; lower priorities run first. A node has
	// only one such callback, so a new one replaces the old one.
	void everyFrame(std::function<void(double dt)> call, int priority = 0);
	void stopEveryFrame() { everyFrame(nullptr); }

	// Data that other code attaches to this node. There is one object of each type, created when it is first requested
	// and destroyed with the node.
	template <class T> T &extra()
	{
		std::shared_ptr<void> &slot = extraSlot(typeid(T));
		if(!slot)
			slot = std::make_shared<T>();
		return *static_cast<T *>(slot.get());
	}

	// Adds a touch listener, see Touch.h. It lives until it is dropped or the node is destroyed, and gets touches only
	// while the node is on the running stage.
	TouchListener &listen(TouchHandlers handlers);
	void drop(TouchListener &listener);

protected:
	virtual void entered() {}
	virtual void settled() {} // called once the node is on the stage and the stage's fade has ended
	virtual void left() {}
	virtual void cleaned() {} // called when the node is removed, but not when it moves to another parent
	virtual void update(double /*dt*/) {} // called in every tick on the running stage, if animates(true) was called
	virtual void draw(Painter & /*painter*/, const Transform & /*world*/) {}
	// Draws the children with a negative depth, then the node itself, then the other children. Nodes that clip their
	// children override this function.
	virtual void drawAll(Painter &painter, const Transform &world);
	virtual bool clipsAway(Vec2 /*world*/) const { return false; } // whether children can't be touched at this point
	void animates(bool on);
	void forget(); // drops all actions, callbacks, listeners and attached data
	// Excludes a child from automatic drawing. This node then draws the child in its own `draw`, with `drawChild`.
	void drawMyself(Node &child) { child.drawnByParent = true; }
	void drawChild(Node &child, Painter &painter, const Transform &world);
	void drawChild(Node &child, Painter &painter, const Transform &world, int passedOpacity);

	int shownOpacity() const { return worldAlpha; } // including the opacity passed on by its ancestors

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

	// Actions, the frame callback, touch listeners and attached data. Few nodes have any, so this is allocated on
	// demand.
	struct Running;
	std::unique_ptr<Running> active;
	Running &activity();
};

// Wraps a callback that uses an object, so that nothing happens if the callback is called after the object was
// destroyed. For delayed calls, requests and listeners. The object is a node or another one that is held by a
// shared_ptr.
template <class Whom, class Call> auto whileAlive(Whom &whom, Call call)
{
	return [held = whom.weak_from_this(), call = std::move(call)](auto &&...args) {
		if(const auto alive = held.lock())
			call(args...);
	};
}
