#include "ui/PadFocus.h"
#include "engine/Controls.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"
#include "ui/NodeTools.h"
#include <limits>
#include <utility>

namespace {
constexpr float ASIDE = 2, MARGIN = 12; // how much worse a button is that lies aside of the way
constexpr std::pair<const char *, Vec2> WAYS[] = {{"up", {0, 1}}, {"down", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}};

Vec2 middleOf(const Node &item)
{
	return getNodeWorldSpaceRect(item).middle();
}

bool canBeTapped(const MenuItem &item)
{
	const auto *push = dynamic_cast<const PushButton *>(&item);
	const Size window = the<Theatre>().visibleSize();
	return item.enabled() && (item.onTap || (push && push->on)) &&
		   Rect{0, 0, window.width, window.height}.contains(middleOf(item));
}

void collect(const Node &from, std::vector<MenuItem *> &into)
{
	for(Node *child : from.children()) {
		if(!child->visible())
			continue;
		if(auto *item = dynamic_cast<MenuItem *>(child); item && canBeTapped(*item))
			into.push_back(item);
		collect(*child, into);
	}
}
}

void PadFocus::update(const Node &root, const std::set<std::string> &pressed)
{
	const auto last = std::exchange(before, pressed);
	const auto fresh = [&](const char *key) { return pressed.contains(key) && !last.contains(key); };
	if(chosen.expired() || !chosen.lock()->visibleInTree() || !chosen.lock()->running())
		choose(nextFrom(root, {}));
	for(auto &[key, way] : WAYS)
		if(fresh(key))
			if(MenuItem *next = nextFrom(root, way))
				choose(next);
	if(fresh("buttonA"))
		tap();
}

// The nearest that way; without a way, the nearest of all.
MenuItem *PadFocus::nextFrom(const Node &root, Vec2 way) const
{
	std::vector<MenuItem *> items;
	collect(root, items);
	MenuItem *best = nullptr;
	float least = std::numeric_limits<float>::max();
	for(MenuItem *item : items) {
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

void PadFocus::choose(MenuItem *item)
{
	if(const auto old = light.lock())
		old->remove();
	chosen.reset();
	if(!item)
		return;
	chosen = item->weak_from_this();
	at = middleOf(*item);
	auto &frame = item->make<Panel>("common_xuanzhongkuang.png", Size{item->size().width + MARGIN, item->size().height + MARGIN});
	frame.setPosition(item->size().width / 2, item->size().height / 2);
	light = frame.weak_from_this();
}

void PadFocus::tap()
{
	const auto held = std::static_pointer_cast<MenuItem>(chosen.lock());
	if(!held || !held->enabled())
		return;
	if(const auto *push = dynamic_cast<const PushButton *>(held.get()); push && push->on) {
		fire(push->on, PushButton::Happening::down);
		fire(push->on, PushButton::Happening::upInside);
	}
	fire(held->onTap, held->tag, *held);
}

void PadFocus::leave()
{
	choose(nullptr);
	before.clear();
}
