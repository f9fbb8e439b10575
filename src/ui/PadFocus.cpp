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
// Weight of the sideways distance when choosing the next node; how much larger the frame is than its node.
constexpr float ASIDE = 2, MARGIN = 12;
constexpr float STEP = 10; // how far one key press moves a slider
constexpr double IN_FRONT = 100;
constexpr int FINGER = 99; // a touch id that no real finger has
constexpr std::pair<const char *, Vec2> DIRECTIONS[] = {
	{"up", {0, 1}}, {"down", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}};

Vec2 middleOf(const Node &node)
{
	return getNodeWorldSpaceRect(node).middle();
}

bool answersTaps(Node &node)
{
	if(const auto *item = dynamic_cast<const MenuItem *>(&node)) {
		const auto *push = dynamic_cast<const PushButton *>(item);
		return item->isEnabled() && (item->onTap || (push && push->onTouchStage));
	}
	const auto *cell = dynamic_cast<const ListItem *>(&node);
	if(!cell)
		return dynamic_cast<const Slider *>(&node) || Button::takesTaps(node);
	const ListView &list = cell->get_list_view();
	const auto &options = list.m_parameters();
	// In the second case, the swipe layer of a PageList handles the taps.
	return options.enable_click || (!options.enable_scroll && list.get_selectedIndex());
}

bool canBeReached(Node &node)
{
	const Vec2 at = middleOf(node);
	const Size window = the<Theatre>().visibleSize();
	return Rect{0, 0, window.width, window.height}.contains(at) && node.canBeTouchedAt(at) && answersTaps(node);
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

ListView *listOf(Node *node)
{
	while(node && !dynamic_cast<ListItem *>(node))
		node = node->parent();
	return node ? &static_cast<ListItem *>(node)->get_list_view() : nullptr;
}

ScrollView *viewOf(Node *node)
{
	while(node && !dynamic_cast<ScrollView *>(node))
		node = node->parent();
	return static_cast<ScrollView *>(node);
}

// The nearest node in a direction, or in any direction if `way` is zero.
Node *nearest(const std::vector<Node *> &items, Vec2 at, Vec2 way)
{
	Node *best = nullptr;
	float least = std::numeric_limits<float>::max();
	for(Node *item : items) {
		const Vec2 to = middleOf(*item) - at;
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

// Scrolls the next hidden node of the current scroll view to its middle. Null if nothing is hidden in that direction.
Node *drawIntoView(Node *now, Node *next, Vec2 at, Vec2 way)
{
	ScrollView *view = viewOf(now);
	if(!view || listOf(now) || viewOf(next) == view)
		return nullptr;
	std::vector<Node *> items;
	collect(view->container(), items, answersTaps);
	Node *hidden = nearest(items, at, way);
	if(!hidden)
		return nullptr;
	const Vec2 least = view->minOffset(), middle{view->viewSize().width / 2, view->viewSize().height / 2};
	const Vec2 before = view->offset(), to = before + middle - view->worldToLocal(middleOf(*hidden));
	view->setOffset({std::clamp(to.x, least.x, 0.f), std::clamp(to.y, least.y, 0.f)});
	if(canBeReached(*hidden))
		return hidden;
	view->setOffset(before);
	return nullptr;
}

// Turns the list's page when the frame moves on from its last visible row. False if there is no such page.
bool turnPage(ListView *list, Node *next, Vec2 way)
{
	if(!list || !list->m_parameters().enable_scroll || listOf(next) == list)
		return false;
	const float forward = list->m_parameters().direction == DIRECTION_VERTICAL ? -way.y : way.x;
	const int page = list->get_cur_page() + int(forward);
	if(!forward || page < 1 || page > list->get_total_page())
		return false;
	list->set_page(page, true);
	return true;
}
}

bool PadFocus::findsAnything(const Node &root)
{
	std::vector<Node *> items;
	collect(root, items);
	return !items.empty();
}

void PadFocus::update(const Node &root, const std::set<std::string> &pressed)
{
	const auto last = std::exchange(before, pressed);
	const auto fresh = [&](const char *key) { return pressed.contains(key) && !last.contains(key); };
	const auto way =
		std::find_if(std::begin(DIRECTIONS), std::end(DIRECTIONS), [&](auto &it) { return fresh(it.first); });
	const bool moves = way != std::end(DIRECTIONS);
	if(!here && !moves)
		return;
	const auto now = chosen.lock();
	if(!here || !now || !now->isOnStage() || !canBeReached(*now))
		return enter(root);
	if(light.expired()) // the node was redrawn without its frame
		choose(now.get());
	if(moves)
		move(root, way->second);
	else if(fresh("buttonA"))
		tap(middleOf(*now));
}

void PadFocus::enter(const Node &root)
{
	const Size window = the<Theatre>().visibleSize();
	if(!std::exchange(here, true))
		at = {window.width / 2, window.height / 2};
	choose(nextFrom(root, {}));
}

void PadFocus::move(const Node &root, Vec2 way)
{
	const auto now = chosen.lock();
	if(auto *slider = dynamic_cast<Slider *>(now.get()); slider && way.x)
		return slider->setValue(slider->value() + way.x * STEP);
	Node *next = nextFrom(root, way);
	if(turnPage(listOf(now.get()), next, way))
		return;
	if(Node *hidden = drawIntoView(now.get(), next, at, way))
		next = hidden;
	if(next)
		choose(next);
}

Node *PadFocus::nextFrom(const Node &root, Vec2 way) const
{
	std::vector<Node *> items;
	collect(root, items);
	return nearest(items, at, way);
}

void PadFocus::choose(Node *item)
{
	if(const auto old = light.lock())
		old->remove();
	chosen.reset();
	if(!item)
		return;
	chosen = item->weak_from_this();
	at = middleOf(*item);
	const Rect box = item->bounds();
	const auto frame =
		std::make_shared<Panel>("common_xuanzhongkuang.png", Size{box.width + MARGIN, box.height + MARGIN});
	frame->setPosition(box.middle());
	item->add(frame, IN_FRONT);
	light = frame;
}

void PadFocus::tap(Vec2 where)
{
	the<Input>().touchBegan(FINGER, where);
	the<Input>().touchEnded(FINGER, where);
}

void PadFocus::leave()
{
	choose(nullptr);
	here = false;
	before.clear();
}
