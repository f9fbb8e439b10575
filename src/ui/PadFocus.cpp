#include "ui/PadFocus.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/ScrollView.h"
#include "engine/Theatre.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/ListView.h"
#include <limits>
#include <utility>

namespace {
// When the nearest node in a direction is searched, distances across this direction are multiplied by ASIDE. The
// highlight frame is MARGIN units larger than its node.
constexpr float ASIDE = 2, MARGIN = 12;
constexpr float STEP = 10; // how far one key press moves a slider
constexpr double IN_FRONT = 100;
constexpr int FINGER = 99; // a touch id that no real finger has
constexpr std::pair<const char *, Vec2> DIRECTIONS[] = {
	{"up", {0, 1}}, {"down", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}};

Vec2 worldMiddle(const Node &node)
{
	return getNodeWorldSpaceRect(node).middle();
}

bool reactsToTaps(Node &node)
{
	if(const auto *item = dynamic_cast<const MenuItem *>(&node)) {
		const auto *push = dynamic_cast<const PushButton *>(item);
		return item->isEnabled() && (item->onTap || (push && push->onTouchStage));
	}
	const auto *cell = dynamic_cast<const ListItem *>(&node);
	if(!cell)
		return dynamic_cast<const Slider *>(&node) || Button::hasTapHandler(node);
	const ListView &list = cell->get_list_view();
	const auto &options = list.m_parameters();
	// A list with both options switched off may still handle taps by `turnPagesBySwipes`. It can be recognised by its
	// selected cell.
	return options.enable_click || (!options.enable_scroll && list.get_selectedIndex());
}

bool canBeReached(Node &node)
{
	const Vec2 at = worldMiddle(node);
	const Size window = the<Theatre>().visibleSize();
	return Rect{0, 0, window.width, window.height}.contains(at) && node.canBeTouchedAt(at) && reactsToTaps(node);
}

void collect(const Node &from, std::vector<Node *> &into, bool (*wanted)(Node &) = canBeReached)
{
	for(Node *child : from.children()) {
		if(!child->visible())
			continue;
		if(wanted(*child))
			into.push_back(child);
		collect(*child, into, wanted);
	}
}

ListView *findEnclosingList(Node *node)
{
	while(node && !dynamic_cast<ListItem *>(node))
		node = node->parent();
	return node ? &static_cast<ListItem *>(node)->get_list_view() : nullptr;
}

ScrollView *findEnclosingScrollView(Node *node)
{
	while(node && !dynamic_cast<ScrollView *>(node))
		node = node->parent();
	return static_cast<ScrollView *>(node);
}

// The nearest node in the direction `way`, or in any direction if `way` is zero.
Node *findNearest(const std::vector<Node *> &items, Vec2 at, Vec2 way)
{
	Node *best = nullptr;
	float least = std::numeric_limits<float>::max();
	for(Node *item : items) {
		const Vec2 to = worldMiddle(*item) - at;
		const float along = to.x * way.x + to.y * way.y, aside = std::abs(to.x * way.y) + std::abs(to.y * way.x);
		const bool anywhere = way == Vec2();
		const float far = anywhere ? to.length() : along + ASIDE * aside;
		if((anywhere || along > 1) && far < least) {
			least = far;
			best = item;
		}
	}
	return best;
}

// Looks for the next node of the current scroll view that is hidden in this direction, and scrolls until the node is
// visible. Returns the node, or null if there is none.
Node *scrollIntoView(Node *now, Node *next, Vec2 at, Vec2 way)
{
	ScrollView *view = findEnclosingScrollView(now);
	if(!view || findEnclosingList(now) || findEnclosingScrollView(next) == view)
		return nullptr;
	std::vector<Node *> items;
	collect(view->container(), items, reactsToTaps);
	Node *hidden = findNearest(items, at, way);
	if(!hidden)
		return nullptr;
	const Vec2 least = view->minOffset(), middle{view->viewSize().width / 2, view->viewSize().height / 2};
	const Vec2 before = view->offset(), to = before + middle - view->worldToLocal(worldMiddle(*hidden));
	view->setOffset({std::clamp(to.x, least.x, 0.f), std::clamp(to.y, least.y, 0.f)});
	if(canBeReached(*hidden))
		return hidden;
	view->setOffset(before);
	return nullptr;
}

// If `next` lies outside the list, turns the list's page in this direction instead. Returns false if there is no
// further page.
bool turnPageOfList(ListView *list, Node *next, Vec2 way)
{
	if(!list || !list->m_parameters().enable_scroll || findEnclosingList(next) == list)
		return false;
	const float forward = list->m_parameters().direction == DIRECTION_VERTICAL ? -way.y : way.x;
	const int page = list->get_cur_page() + int(forward);
	if(!forward || page < 1 || page > list->get_total_page())
		return false;
	list->set_page(page, true);
	return true;
}
}

bool PadFocus::hasFocusableNode(const Node &root)
{
	std::vector<Node *> items;
	collect(root, items);
	return !items.empty();
}

void PadFocus::update(const Node &root, const std::set<std::string> &pressed)
{
	const auto last = std::exchange(lastPressed, pressed);
	const auto fresh = [&](const char *key) { return pressed.contains(key) && !last.contains(key); };
	const auto way =
		std::find_if(std::begin(DIRECTIONS), std::end(DIRECTIONS), [&](auto &it) { return fresh(it.first); });
	const bool moves = way != std::end(DIRECTIONS);
	if(!isHighlightShown && !moves)
		return;
	const auto now = highlighted.lock();
	if(!isHighlightShown || !now || !now->isOnStage() || !canBeReached(*now))
		return showHighlight(root);
	if(highlightFrame.expired()) // the node was redrawn without its frame
		highlightNode(now.get());
	if(moves)
		moveHighlight(root, way->second);
	else if(fresh("buttonA"))
		simulateTap(worldMiddle(*now));
}

void PadFocus::showHighlight(const Node &root)
{
	const Size window = the<Theatre>().visibleSize();
	if(!std::exchange(isHighlightShown, true))
		at = {window.width / 2, window.height / 2};
	highlightNode(findNextNode(root, {}));
}

void PadFocus::moveHighlight(const Node &root, Vec2 direction)
{
	const auto now = highlighted.lock();
	if(auto *slider = dynamic_cast<Slider *>(now.get()); slider && direction.x)
		return slider->setValue(slider->value() + direction.x * STEP);
	Node *next = findNextNode(root, direction);
	if(turnPageOfList(findEnclosingList(now.get()), next, direction))
		return;
	if(Node *hidden = scrollIntoView(now.get(), next, at, direction))
		next = hidden;
	if(next)
		highlightNode(next);
}

Node *PadFocus::findNextNode(const Node &root, Vec2 direction) const
{
	std::vector<Node *> items;
	collect(root, items);
	return findNearest(items, at, direction);
}

void PadFocus::highlightNode(Node *node)
{
	if(const auto old = highlightFrame.lock())
		old->remove();
	highlighted.reset();
	if(!node)
		return;
	highlighted = node->weak_from_this();
	at = worldMiddle(*node);
	const Rect box = node->bounds();
	const auto frame =
		std::make_shared<Panel>("common_xuanzhongkuang.png", Size{box.width + MARGIN, box.height + MARGIN});
	frame->setPosition(box.middle());
	node->add(frame, IN_FRONT);
	highlightFrame = frame;
}

void PadFocus::simulateTap(Vec2 position)
{
	the<Input>().touchBegan(FINGER, position);
	the<Input>().touchEnded(FINGER, position);
}

void PadFocus::hideHighlight()
{
	highlightNode(nullptr);
	isHighlightShown = false;
	lastPressed.clear();
}
