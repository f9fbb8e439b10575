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

	// ---------------------------------------------------------------- place and shape

	Vec2 position() const { return currentPosition; }
	virtual void setPosition(Vec2 to);
	void setPosition(float x, float y) { setPosition(Vec2{x, y}); }
	void setX(float x) { setPosition(Vec2{x, currentPosition.y}); }
	void setY(float y) { setPosition(Vec2{currentPosition.x, y}); }
	float scaleX() const { return xScale; }
	float scaleY() const { return yScale; }
	void setScale(float factor) { setScale(factor, factor); }
	virtual void setScale(float x, float y);
	float rotation() const { return rotationDegrees; }
	void setRotation(float degrees);
	void setSkewY(float degrees);
	Size size() const { return boxSize; }
	virtual void setSize(Size to);
	Vec2 anchor() const { return anchorPoint; }
	void setAnchor(Vec2 to);

	// Colour and opacity apply to this node only. After passOpacityToChildren(true) the opacity applies to its
	// children, too.
	Rgb color() const { return ownColor; }
	virtual void setColor(Rgb to) { ownColor = to; }
	int opacity() const { return ownOpacity; }
	virtual void setOpacity(int to) { ownOpacity = std::clamp(to, 0, 255); }
	void passOpacityToChildren(bool on) { passesOpacity = on; }
	bool visible() const { return shown; }
	virtual void setVisible(bool to) { shown = to; }
	bool visibleInTree() const; // whether the node and all its ancestors are visible

	// ---------------------------------------------------------------- parent and children

	Node *parent() const { return parentNode; }
	void add(std::shared_ptr<Node> child, double depth = 0, int childTag = 0); // with 0, the child keeps its own tag
	template <class T, class... Args> T &addNew(Args &&...args)
	{
		auto child = std::make_shared<T>(std::forward<Args>(args)...);
		T &added = *child;
		add(std::move(child));
		return added;
	}
	double depth() const { return depthInParent; }
	void setDepth(double to); // also moves the node in front of its siblings with the same depth
	void remove(); // also stops the actions and frame callbacks of the node and its descendants
	void removeChildren();
	void moveInto(Node &newParent, double depth = 0); // changes the parent; actions and callbacks keep running
	std::vector<Node *> children() const; // in drawing order; a copy, so children may be removed while iterating
	Node *findChild(int childTag) const;
	// Returns the child with this tag and type, for children that the layout must contain. If the child is missing, an
	// invisible placeholder is added, so callers need no null check.
	template <class T = Node> T &requireChild(int childTag)
	{
		for(auto &kid : kids) {
			if(kid->tag != childTag)
				continue;
			if(T *child = dynamic_cast<T *>(kid.get()))
				return *child;
		}
		T &placeholder = addNew<T>();
		placeholder.tag = childTag;
		placeholder.setVisible(false);
		return placeholder;
	}
	Node *find(const std::string &nodeName) const; // searches all descendants, depth first
	template <class T> T *find(const std::string &nodeName) const { return dynamic_cast<T *>(find(nodeName)); }

	// ---------------------------------------------------------------- coordinates

	Transform transformToParent() const;
	Transform transformToWorld() const;
	Vec2 localToWorld(Vec2 here) const { return transformToWorld().apply(here); }
	Vec2 worldToLocal(Vec2 worldPoint) const { return transformToWorld().inverse().apply(worldPoint); }
	// Sets an additional transform between this node and its parent. Figures use it to attach nodes to their bones.
	void setExtraTransform(const Transform &transform);
	virtual Rect bounds() const { return {0, 0, boxSize.width, boxSize.height}; } // the content box in its own space
	Rect boundsInParent() const; // the content box in the parent's space, scale included
	bool containsPoint(Vec2 worldPoint) const; // whether a point in world coordinates lies in the content box
	// Whether a touch at this point hits the node: the content box contains the point, the node and its ancestors are
	// visible, and no ancestor clips the point away.
	bool canBeTouchedAt(Vec2 worldPoint) const;

	// Draws the node and its descendants with this parent transform, without the opacity of its ancestors.
	void drawOn(Painter &painter, const Transform &parentWorld = {}) { drawTree(painter, parentWorld, 255); }

	// ---------------------------------------------------------------- behaviour on the running stage

	bool isOnStage() const { return onStage; }
	std::function<void()> onEntered, onLeft;

	// Actions run while the node is on the running stage, even if it is hidden.
	Action &run(std::unique_ptr<Action> action, int actionTag = 0);
	void stopActionsWithTag(int actionTag);
	void stopActions();
	bool hasActions() const;
	// For actions: whether a callback has stopped the action whose `step` is running.
	bool isCurrentActionStopped() const;

	// Sets a callback for every frame. It runs before all timers and actions; lower priorities run first. A node has
	// only one such callback, so a new one replaces the old one.
	void everyFrame(std::function<void(double dt)> callback, int priority = 0);
	void stopEveryFrameCallback() { everyFrame(nullptr); }

	// Data that other code attaches to this node. There is one object of each type, created when it is first requested
	// and destroyed with the node.
	template <class T> T &attachedData()
	{
		std::shared_ptr<void> &slot = attachedDataSlot(typeid(T));
		if(!slot)
			slot = std::make_shared<T>();
		return *static_cast<T *>(slot.get());
	}

	// Adds a touch listener, see Touch.h. It lives until it is dropped or the node is destroyed, and gets touches only
	// while the node is on the running stage.
	TouchListener &addTouchListener(TouchHandlers handlers);
	void removeTouchListener(TouchListener &listener);

protected:
	virtual void onEnterStage() {}
	virtual void onStageReady() {} // called once the node is on the stage and the stage's fade has ended
	virtual void onLeaveStage() {}
	virtual void onRemoved() {} // called when the node is removed, but not when it moves to another parent
	// Called in every tick on the running stage, if enableUpdates(true) was called.
	virtual void update(double /*dt*/) {}
	virtual void draw(Painter & /*painter*/, const Transform & /*world*/) {}
	// Draws the children with a negative depth, then the node itself, then the other children. Nodes that clip their
	// children override this function.
	virtual void drawWithChildren(Painter &painter, const Transform &world);
	// Whether children are cut off at this point, so that they can't be touched there.
	virtual bool clipsChildrenAt(Vec2 /*world*/) const { return false; }
	void enableUpdates(bool on);
	void dropActionsAndListeners(); // drops all actions, callbacks, listeners and attached data
	// Excludes a child from automatic drawing. This node then draws the child in its own `draw`, with `drawChild`.
	void excludeFromDrawing(Node &child) { child.isDrawnByParent = true; }
	void drawChild(Node &child, Painter &painter, const Transform &world);
	void drawChild(Node &child, Painter &painter, const Transform &world, int passedOpacity);

	int effectiveOpacity() const { return opacityInTree; } // including the opacity passed on by its ancestors

private:
	friend class Theatre;
	friend class TouchDispatcher;

	void drawTree(Painter &painter, const Transform &parentWorld, int parentAlpha);
	void drawChildRange(Painter &painter, const Transform &world, size_t from, size_t to);
	void enterStage();
	void exitStage();
	void stopAndNotifyRemoved();
	void notifyStageReady();
	void detachFromParent();
	void clearParent();
	void sortChildren();
	size_t indexOfFirstChildInFront();

	Node *parentNode = nullptr;
	std::vector<std::shared_ptr<Node>> kids;
	double depthInParent = 0;
	bool needsSorting = false;
	Vec2 currentPosition;
	Vec2 anchorPoint;
	Size boxSize;
	float xScale = 1, yScale = 1;
	float rotationDegrees = 0, skewDegrees = 0;
	Transform extraTransform;
	mutable Transform cachedTransform;
	mutable bool isTransformOutdated = true;
	Rgb ownColor;
	int ownOpacity = 255;
	int opacityInTree = 255; // including the opacity passed on by its ancestors
	bool passesOpacity = false, shown = true, onStage = false, isStageReady = false, isDrawnByParent = false;

	std::shared_ptr<void> &attachedDataSlot(std::type_index type);

	// Actions, the frame callback, touch listeners and attached data. Few nodes have any, so this is allocated on
	// demand.
	struct NodeActivity;
	std::unique_ptr<NodeActivity> activity; // null if the node never had any
	NodeActivity &requireActivity(); // creates it if necessary
};

// Wraps a callback that uses an object, so that nothing happens if the callback is called after the object was
// destroyed. For delayed calls, requests and listeners. The object is a node or another one that is held by a
// shared_ptr.
template <class Object, class Callback> auto whileAlive(Object &object, Callback callback)
{
	return [weakObject = object.weak_from_this(), callback = std::move(callback)](auto &&...args) {
		if(const auto keptAlive = weakObject.lock())
			callback(args...);
	};
}
