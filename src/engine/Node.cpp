#include "engine/Node.h"
#include "engine/NodeActivity.h"
#include "engine/Theatre.h"

Node::Node() = default;

Node::~Node()
{
	for(auto &kid : kids) // other code may keep a child alive
		kid->orphan();
}

Node::Running &Node::activity()
{
	if(!active)
		active = std::make_unique<Running>();
	return *active;
}

// ---------------------------------------------------------------- place and shape

void Node::setPosition(Vec2 to)
{
	at = to;
	moved = true;
}

void Node::setScale(float x, float y)
{
	xScale = x;
	yScale = y;
	moved = true;
}

void Node::setRotation(float degrees)
{
	turn = degrees;
	moved = true;
}

void Node::setSkewY(float degrees)
{
	skew = degrees;
	moved = true;
}

void Node::setSize(Size to)
{
	content = to;
	moved = true;
}

void Node::setAnchor(Vec2 to)
{
	hold = to;
	moved = true;
}

bool Node::visibleInTree() const
{
	for(const Node *node = this; node; node = node->above)
		if(!node->shown)
			return false;
	return true;
}

// ---------------------------------------------------------------- parent and children

void Node::add(std::shared_ptr<Node> child, double depth, int withTag)
{
	if(!child || child->above)
		throw std::logic_error(child ? "a node can't have two parents" : "no node to add");
	child->above = this;
	child->order = depth;
	if(withTag)
		child->tag = withTag;
	Node &added = *child;
	unsorted = unsorted || (!kids.empty() && kids.back()->order > depth);
	kids.push_back(std::move(child));
	if(onStage)
		added.enter();
	if(atRest)
		added.settle();
}

void Node::setDepth(double to)
{
	order = to;
	if(!above)
		return;
	auto &row = above->kids;
	auto self = std::find_if(row.begin(), row.end(), [&](auto &kid) { return kid.get() == this; });
	std::rotate(self, self + 1, row.end());
	above->unsorted = true;
}

void Node::detach()
{
	auto &row = above->kids;
	auto self = std::find_if(row.begin(), row.end(), [&](auto &kid) { return kid.get() == this; });
	the<Theatre>().bury(std::move(*self));
	row.erase(self);
	orphan();
}

void Node::orphan()
{
	above = nullptr;
	drawnByParent = false;
	mount({}); // removes the old parent's transform
}

void Node::remove()
{
	if(!above)
		return;
	if(onStage)
		leave();
	if(above) // a callback may already have removed this node
		clean();
	if(above)
		detach();
}

void Node::removeAll()
{
	for(Node *kid : children())
		kid->remove();
}

void Node::moveInto(Node &newParent, double depth)
{
	if(!above) {
		newParent.add(shared_from_this(), depth);
		return;
	}
	const auto self = shared_from_this();
	if(onStage && !newParent.onStage)
		leave();
	if(above) // a callback may already have removed this node
		detach();
	newParent.add(self, depth); // if both parents are on the stage, the node neither leaves nor enters it
}

void Node::sort()
{
	if(!unsorted)
		return;
	std::stable_sort(kids.begin(), kids.end(), [](auto &a, auto &b) { return a->order < b->order; });
	unsorted = false;
}

std::vector<Node *> Node::children() const
{
	const_cast<Node *>(this)->sort();
	std::vector<Node *> list;
	list.reserve(kids.size());
	for(auto &kid : kids)
		list.push_back(kid.get());
	return list;
}

Node *Node::child(int withTag) const
{
	for(auto &kid : kids)
		if(kid->tag == withTag)
			return kid.get();
	return nullptr;
}

Node *Node::find(const std::string &withName) const
{
	for(auto &kid : kids) {
		if(kid->name == withName)
			return kid.get();
		if(Node *below = kid->find(withName))
			return below;
	}
	return nullptr;
}

// ---------------------------------------------------------------- coordinates

Transform Node::toParent() const
{
	if(moved) {
		cached = mounting * Transform::place(at, xScale, yScale, turn, skew) *
				 Transform{1, 0, 0, 1, -hold.x * content.width, -hold.y * content.height};
		moved = false;
	}
	return cached;
}

Transform Node::toWorld() const
{
	Transform all = toParent();
	for(const Node *node = above; node; node = node->above)
		all = node->toParent() * all;
	return all;
}

void Node::mount(const Transform &on)
{
	mounting = on;
	moved = true;
}

Rect Node::box() const
{
	return toParent().apply(bounds());
}

bool Node::holds(Vec2 world) const
{
	return bounds().contains(fromWorld(world));
}

bool Node::touchedAt(Vec2 world) const
{
	for(const Node *node = this; node; node = node->above)
		if(!node->shown || (node != this && node->clipsAway(world)))
			return false;
	return holds(world);
}

// ---------------------------------------------------------------- behaviour on the running stage

void Node::enter()
{
	if(onStage)
		return;
	onStage = true;
	if(active)
		the<Theatre>().enlist(*this);
	entered();
	if(onEntered)
		trapped(onEntered);
	for(Node *kid : children())
		if(onStage && kid->above == this) // a callback may have removed this node or the child
			kid->enter();
}

void Node::leave()
{
	if(!onStage)
		return;
	onStage = atRest = false; // set first, so that nodes added by callbacks don't enter the stage
	for(Node *kid : children())
		kid->leave();
	left();
	if(onLeft)
		trapped(onLeft);
}

void Node::settle()
{
	if(atRest || !onStage)
		return;
	atRest = true;
	settled();
	for(Node *kid : children())
		kid->settle();
}

void Node::clean()
{
	if(active)
		active->stopEverything();
	cleaned();
	for(Node *kid : children())
		if(kid->above == this) // the callback of a sibling may have removed it
			kid->clean();
}

void Node::forget()
{
	if(!active)
		return;
	active->stopEverything();
	for(auto &listener : active->listeners)
		listener->gone = true;
	active->listeners.clear();
	active->extras.clear();
}

Action &Node::run(std::unique_ptr<Action> action, int withTag)
{
	auto &mine = activity();
	action->tag = withTag;
	Action &added = *action;
	mine.actions.push_back({std::move(action), the<Theatre>().ticks()});
	if(onStage)
		the<Theatre>().enlist(*this);
	return added;
}

void Node::stopTagged(int actionTag)
{
	if(active)
		active->stopWhere([&](const Action &other) { return other.tag == actionTag; });
}

void Node::stopActions()
{
	if(active)
		active->stopWhere([](const Action &) { return true; });
}

bool Node::acting() const
{
	return active &&
		   std::any_of(active->actions.begin(), active->actions.end(), [](auto &entry) { return !entry.stopped; });
}

bool Node::actionStopped() const
{
	return active && active->now < active->actions.size() && active->actions[active->now].stopped;
}

void Node::everyFrame(std::function<void(double)> call, int priority)
{
	if(!call && !active)
		return;
	auto &mine = activity();
	mine.frameCall = call ? std::make_shared<std::function<void(double)>>(std::move(call)) : nullptr;
	mine.priority = priority;
	if(onStage)
		the<Theatre>().enlist(*this);
}

void Node::animates(bool on)
{
	activity().animates = on;
	if(onStage)
		the<Theatre>().enlist(*this);
}

TouchListener &Node::listen(TouchHandlers handlers)
{
	auto listener = std::make_shared<TouchListener>(std::move(handlers));
	activity().listeners.push_back(listener);
	return *listener;
}

void Node::drop(TouchListener &listener)
{
	listener.gone = true;
	if(active)
		std::erase_if(active->listeners, [&](auto &mine) { return mine.get() == &listener; });
}

std::shared_ptr<void> &Node::extraSlot(std::type_index type)
{
	return activity().extras[type];
}

// ---------------------------------------------------------------- drawing

size_t Node::firstInFront()
{
	return std::partition_point(kids.begin(), kids.end(), [](auto &kid) { return kid->order < 0; }) - kids.begin();
}

void Node::visit(Painter &painter, const Transform &parentWorld, int parentAlpha)
{
	if(!shown)
		return;
	sort();
	worldAlpha = alpha * parentAlpha / 255;
	drawAll(painter, parentWorld * toParent());
}

void Node::drawAll(Painter &painter, const Transform &world)
{
	const size_t front = firstInFront();
	drawKids(painter, world, 0, front);
	draw(painter, world);
	drawKids(painter, world, front, kids.size());
}

void Node::drawKids(Painter &painter, const Transform &world, size_t from, size_t to)
{
	for(size_t i = from; i < to; i++)
		if(!kids[i]->drawnByParent)
			drawChild(*kids[i], painter, world);
}

void Node::drawChild(Node &child, Painter &painter, const Transform &world)
{
	drawChild(child, painter, world, passesOpacity ? worldAlpha : 255);
}

void Node::drawChild(Node &child, Painter &painter, const Transform &world, int passedOpacity)
{
	child.visit(painter, world, passedOpacity);
}
