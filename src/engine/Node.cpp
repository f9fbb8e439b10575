/*
 * Keeps a tree of nodes in which parents own their children through shared pointers and children
 * point back with plain ones. Changes to place or shape only mark the cached transform as
 * outdated, and the next transformToParent() rebuilds it. Stage events travel down the tree and
 * may run callbacks that add, remove or move nodes, so those loops walk a copied list and check
 * states again. Removal goes through exitStage, stopAndNotifyRemoved and detachFromParent, in this
 * order. Drawing passes the world transform and an opacity from each parent to its children.
 */
#include "engine/Node.h"
#include "engine/NodeActivity.h"
#include "engine/Theatre.h"

Node::Node() = default;

Node::~Node()
{
	// Without this, a surviving child would keep a dangling parent pointer.
	for(auto &kid : kids) // a child lives on if other code holds it
		kid->clearParent();
}

Node::NodeActivity &Node::requireActivity()
{
	if(!activity)
		activity = std::make_unique<NodeActivity>();
	return *activity;
}

// ---------------------------------------------------------------- place and shape

void Node::setPosition(Vec2 to)
{
	currentPosition = to;
	isTransformOutdated = true;
}

void Node::setScale(float x, float y)
{
	xScale = x;
	yScale = y;
	isTransformOutdated = true;
}

void Node::setRotation(float degrees)
{
	rotationDegrees = degrees;
	isTransformOutdated = true;
}

void Node::setSkewY(float degrees)
{
	skewDegrees = degrees;
	isTransformOutdated = true;
}

void Node::setSize(Size to)
{
	boxSize = to;
	isTransformOutdated = true;
}

void Node::setAnchor(Vec2 to)
{
	anchorPoint = to;
	isTransformOutdated = true;
}

bool Node::visibleInTree() const
{
	for(const Node *node = this; node; node = node->parentNode)
		if(!node->shown)
			return false;
	return true;
}

// ---------------------------------------------------------------- parent and children

void Node::add(std::shared_ptr<Node> child, double depth, int childTag)
{
	// Both checks come before the first change, so a failed call leaves the tree as it was.
	if(!child)
		throw std::logic_error("no node to add");
	if(child->parentNode)
		throw std::logic_error("a node can't have two parents");

	child->parentNode = this;
	child->depthInParent = depth;
	if(childTag)
		child->tag = childTag;
	Node &added = *child;
	// While the flag is unset, the last child has the greatest depth, so comparing with it is
	// enough. After depths 0 and 5, adding 5 keeps the order, but adding 3 requests a sort.
	needsSorting = needsSorting || (!kids.empty() && kids.back()->depthInParent > depth);
	kids.push_back(std::move(child));

	// A node that joins a running stage catches up on the events that its parent has already had.
	if(onStage)
		added.enterStage();
	if(isStageReady)
		added.notifyStageReady();
}

void Node::setDepth(double to)
{
	depthInParent = to;
	if(!parentNode)
		return;
	auto &siblings = parentNode->kids;
	const auto self = std::find_if(siblings.begin(), siblings.end(), [&](auto &kid) { return kid.get() == this; });
	// The stable sort keeps this place among equals: if A, B and C all have depth 0, A.setDepth(0)
	// gives B, C, A.
	std::rotate(self, self + 1, siblings.end()); // moves this node to the end
	parentNode->needsSorting = true;
}

void Node::detachFromParent()
{
	auto &siblings = parentNode->kids;
	const auto self = std::find_if(siblings.begin(), siblings.end(), [&](auto &kid) { return kid.get() == this; });
	// Needs a parent. The list's share is handed over before the erase, since dropping the last
	// share here would destroy the node while its own method still runs.
	the<Theatre>().destroyAfterTick(std::move(*self));
	siblings.erase(self);
	clearParent();
}

void Node::clearParent()
{
	parentNode = nullptr;
	// Otherwise a new parent would skip the node when drawing.
	isDrawnByParent = false;
	setExtraTransform({}); // removes the old parent's transform
}

void Node::remove()
{
	if(!parentNode)
		return;
	// The node is detached last, so its callbacks can still reach the parent during the first two
	// steps.
	if(onStage)
		exitStage();
	if(parentNode) // a callback may already have removed this node
		stopAndNotifyRemoved();
	if(parentNode)
		detachFromParent();
}

void Node::removeChildren()
{
	for(Node *kid : children())
		kid->remove();
}

void Node::moveInto(Node &newParent, double depth)
{
	if(!parentNode) {
		newParent.add(shared_from_this(), depth);
		return;
	}
	// Keeps the node alive between the two parents.
	const auto self = shared_from_this();
	// Only the stage is left here. stopAndNotifyRemoved isn't called, so actions survive the move.
	if(onStage && !newParent.onStage)
		exitStage();
	if(parentNode) // a callback may already have removed this node
		detachFromParent();
	newParent.add(self, depth); // if both parents are on the stage, the node neither leaves nor enters it
}

void Node::sortChildren()
{
	if(!needsSorting)
		return;
	std::stable_sort(kids.begin(), kids.end(), [](auto &a, auto &b) { return a->depthInParent < b->depthInParent; });
	needsSorting = false;
}

std::vector<Node *> Node::children() const
{
	// Sorting changes only the order of the list, so it's done even for a const node. The pointers
	// in the result don't own the nodes.
	const_cast<Node *>(this)->sortChildren();
	std::vector<Node *> list;
	list.reserve(kids.size());
	for(auto &kid : kids)
		list.push_back(kid.get());
	return list;
}

Node *Node::findChild(int childTag) const
{
	// Looks at direct children only, in their current order, which may be unsorted. If several
	// have the tag, the first one wins.
	for(auto &kid : kids)
		if(kid->tag == childTag)
			return kid.get();
	return nullptr;
}

Node *Node::find(const std::string &nodeName) const
{
	for(auto &kid : kids) {
		if(kid->name == nodeName)
			return kid.get();
		// The whole subtree of one child is searched before the next child, so a grandchild under
		// the first child wins over a second child of the same name.
		if(Node *descendant = kid->find(nodeName))
			return descendant;
	}
	return nullptr;
}

// ---------------------------------------------------------------- coordinates

Transform Node::transformToParent() const
{
	if(isTransformOutdated) {
		// The rightmost transform applies first. With anchor (0.5, 0.5) and size 100 x 40 the box
		// moves by (-50, -20), so its centre lies at the origin for scaling and rotation and then
		// lands on the position.
		const Transform moveAnchorToOrigin{1, 0, 0, 1, -anchorPoint.x * boxSize.width, -anchorPoint.y * boxSize.height};
		cachedTransform = extraTransform *
						  Transform::compose(currentPosition, xScale, yScale, rotationDegrees, skewDegrees) *
						  moveAnchorToOrigin;
		isTransformOutdated = false;
	}
	return cachedTransform;
}

Transform Node::transformToWorld() const
{
	Transform result = transformToParent();
	for(const Node *ancestor = parentNode; ancestor; ancestor = ancestor->parentNode)
		result = ancestor->transformToParent() * result;
	return result;
}

void Node::setExtraTransform(const Transform &transform)
{
	extraTransform = transform;
	isTransformOutdated = true;
}

Rect Node::boundsInParent() const
{
	return transformToParent().apply(bounds());
}

bool Node::containsPoint(Vec2 worldPoint) const
{
	return bounds().contains(worldToLocal(worldPoint));
}

bool Node::canBeTouchedAt(Vec2 worldPoint) const
{
	if(!visibleInTree())
		return false;
	// Starts at the parent, since a node's own clipping affects only its children.
	for(const Node *ancestor = parentNode; ancestor; ancestor = ancestor->parentNode)
		if(ancestor->clipsChildrenAt(worldPoint))
			return false;
	return containsPoint(worldPoint);
}

// ---------------------------------------------------------------- behaviour on the running stage

void Node::enterStage()
{
	if(onStage)
		return;
	// Set before the callbacks, so that children they add enter at once through add(). The loop
	// below meets them again, and their enterStage() returns early.
	onStage = true;
	// Actions and callbacks set while the node was off the stage are registered now.
	if(activity)
		the<Theatre>().addToTickLists(*this);
	onEnterStage();
	if(onEntered)
		callSafely(onEntered);

	for(Node *kid : children())
		if(onStage && kid->parentNode == this) // a callback may have removed this node or the child
			kid->enterStage();
}

void Node::exitStage()
{
	if(!onStage)
		return;
	onStage = isStageReady = false; // set first, so that nodes added by callbacks don't enter the stage
	for(Node *kid : children())
		kid->exitStage();
	onLeaveStage();
	if(onLeft)
		callSafely(onLeft);
}

void Node::notifyStageReady()
{
	if(isStageReady || !onStage)
		return;
	// Set before the callback, so that children added in it are notified by add(). If the callback
	// takes the node off the stage, its children have left too and return at the check above.
	isStageReady = true;
	onStageReady();
	for(Node *kid : children())
		kid->notifyStageReady();
}

void Node::stopAndNotifyRemoved()
{
	// Actions are only marked as stopped here, so this may run from within an action's step.
	// Unlike in exitStage, the parent is notified before its children.
	if(activity)
		activity->stopEverything();
	onRemoved();
	for(Node *kid : children())
		if(kid->parentNode == this) // the callback of a sibling may have removed it
			kid->stopAndNotifyRemoved();
}

void Node::dropActionsAndListeners()
{
	if(!activity)
		return;
	activity->stopEverything();
	// Other holders of a listener can't see that this list was cleared, but they can see the flag.
	for(auto &listener : activity->listeners)
		listener->isRemoved = true;
	activity->listeners.clear();
	activity->attachedData.clear();
}

Action &Node::run(std::unique_ptr<Action> action, int actionTag)
{
	auto &actions = requireActivity().actions;
	action->tag = actionTag;
	// The action lives on the heap, so this reference survives growth of the list. It ends when
	// stepActions erases the finished action.
	Action &added = *action;
	// An action added in tick 7 is skipped for the rest of that tick and first steps in tick 8.
	actions.push_back({std::move(action), the<Theatre>().tickCount()});
	if(onStage)
		the<Theatre>().addToTickLists(*this);
	return added;
}

void Node::stopActionsWithTag(int actionTag)
{
	if(activity)
		activity->stopActionsWhere([&](const Action &other) { return other.tag == actionTag; });
}

void Node::stopActions()
{
	if(activity)
		activity->stopActionsWhere([](const Action &) { return true; });
}

bool Node::hasActions() const
{
	if(!activity)
		return false;
	// Stopped entries stay in the list until stepActions erases them, so a non-empty list proves
	// nothing.
	return std::any_of(activity->actions.begin(), activity->actions.end(), [](auto &entry) { return !entry.stopped; });
}

bool Node::isCurrentActionStopped() const
{
	// Outside of a step the index is NONE, the largest size_t, so the comparison fails.
	const bool isActionRunning = activity && activity->currentAction < activity->actions.size();
	return isActionRunning && activity->actions[activity->currentAction].stopped;
}

void Node::everyFrame(std::function<void(double)> callback, int priority)
{
	// Clearing the callback of a node without activity shouldn't allocate one.
	if(!callback && !activity)
		return;

	auto &target = requireActivity();
	if(callback)
		target.frameCallback = std::make_shared<std::function<void(double)>>(std::move(callback));
	else
		target.frameCallback = nullptr;
	target.priority = priority;
	if(onStage)
		the<Theatre>().addToTickLists(*this);
}

void Node::enableUpdates(bool on)
{
	requireActivity().wantsUpdates = on;
	if(onStage)
		the<Theatre>().addToTickLists(*this);
}

TouchListener &Node::addTouchListener(TouchHandlers handlers)
{
	auto listener = std::make_shared<TouchListener>(std::move(handlers));
	requireActivity().listeners.push_back(listener);
	return *listener;
}

void Node::removeTouchListener(TouchListener &listener)
{
	// Must come before the erase, which destroys the listener if the list holds the last share.
	listener.isRemoved = true;
	if(activity)
		std::erase_if(activity->listeners, [&](auto &mine) { return mine.get() == &listener; });
}

std::shared_ptr<void> &Node::attachedDataSlot(std::type_index type)
{
	// A new type gets an empty slot, which attachedData() fills. Slots in a map stay in place when
	// others are added.
	return requireActivity().attachedData[type];
}

// ---------------------------------------------------------------- drawing

size_t Node::indexOfFirstChildInFront()
{
	// A binary search that needs sorted children, so drawTree sorts first. Depths -2, -1, 0, 3
	// give 2.
	return std::partition_point(kids.begin(), kids.end(), [](auto &kid) { return kid->depthInParent < 0; }) -
		   kids.begin();
}

void Node::drawTree(Painter &painter, const Transform &parentWorld, int parentAlpha)
{
	if(!shown)
		return;
	sortChildren();
	// Opacity 128 under a passed 128 gives 64. A passed 255 changes nothing.
	opacityInTree = ownOpacity * parentAlpha / 255;
	drawWithChildren(painter, parentWorld * transformToParent());
}

void Node::drawWithChildren(Painter &painter, const Transform &world)
{
	const size_t front = indexOfFirstChildInFront();
	drawChildRange(painter, world, 0, front);
	draw(painter, world);
	drawChildRange(painter, world, front, kids.size());
}

void Node::drawChildRange(Painter &painter, const Transform &world, size_t from, size_t to)
{
	for(size_t i = from; i < to; i++)
		if(!kids[i]->isDrawnByParent)
			drawChild(*kids[i], painter, world);
}

void Node::drawChild(Node &child, Painter &painter, const Transform &world)
{
	// Passing 255 ends the chain: an ancestor's opacity reaches a node only if every node in
	// between passes it on.
	drawChild(child, painter, world, passesOpacity ? opacityInTree : 255);
}

void Node::drawChild(Node &child, Painter &painter, const Transform &world, int passedOpacity)
{
	child.drawTree(painter, world, passedOpacity);
}
