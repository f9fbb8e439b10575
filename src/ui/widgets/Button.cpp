#include "ui/widgets/Button.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include "engine/Timers.h"
#include "engine/Touch.h"
#include <utility>

namespace {
constexpr float TAP_SLACK = 10;
constexpr double HOLD_INTERVAL = 0.1;

// The press handlers of a node.
struct Press {
	Button::Handler click, touch;
	std::weak_ptr<const Node> within;
	bool clicks = false, touches = false, holds = false; // which listeners the node has
	std::vector<TouchListener *> listeners;
};

void addListener(Node &node, TouchHandlers handlers)
{
	node.attachedData<Press>().listeners.push_back(&node.addTouchListener(std::move(handlers)));
}

bool isTap(const Touch &touch)
{
	return !touch.cancelled && touch.at.distance(touch.start) < TAP_SLACK;
}

// A long press, from touching the node to letting it go.
struct Hold : std::enable_shared_from_this<Hold> {
	Button::LongPress what;
	Timer timer;
	double held = 0;
	bool pressed = false, begun = false, moved = false;

	void begin()
	{
		pressed = true;
		begun = moved = false;
		held = 0;
		if(what.onHold)
			timer = the<Timers>().every(HOLD_INTERVAL, [this](double dt) { wait(dt); });
	}
	void wait(double dt)
	{
		held += dt;
		if(held <= what.delay)
			return;
		const auto self = shared_from_this(); // the handler may remove the node
		timer.stop();
		begun = true;
		what.onHold(true);
	}
	void move(const Touch &touch)
	{
		const Vec2 way = touch.at - touch.start;
		if(!timer.isRunning() || (std::abs(way.x) <= TAP_SLACK && std::abs(way.y) <= TAP_SLACK))
			return;
		timer.stop();
		moved = true;
	}
	void end()
	{
		timer.stop();
		if(!std::exchange(pressed, false))
			return;
		if(std::exchange(begun, false))
			what.onHold(false);
		else if(!moved)
			callIfSet(what.onShortPress);
	}
};

struct LongPresses {
	std::weak_ptr<Hold> latest;
};
}

Sprite &Button::init(Sprite &sprite, const std::string &normal, const std::string &selected)
{
	removeEventListener(sprite);
	auto &press = sprite.attachedData<Press>();
	press.clicks = true;
	const auto began = [&sprite, selected](const Touch &touch) {
		if(!sprite.canBeTouchedAt(touch.at))
			return false;
		sprite.setFrame(selected);
		return true;
	};
	const auto ended = [&sprite, &press, normal](const Touch &touch) {
		sprite.setFrame(normal);
		if(isTap(touch))
			callIfSet(press.click);
	};
	addListener(sprite, {.began = began, .ended = ended, .swallows = false});
	return sprite;
}

std::shared_ptr<Sprite> Button::create(const std::string &normal, const std::string &selected)
{
	auto sprite = std::make_shared<Sprite>(normal);
	init(*sprite, normal, selected);
	return sprite;
}

void Button::addClickHandler(Node &node, Handler onTap, const Node *tapArea)
{
	auto &press = node.attachedData<Press>();
	press.click = std::move(onTap);
	press.within = tapArea ? tapArea->weak_from_this() : std::weak_ptr<const Node>();
	if(std::exchange(press.clicks, true))
		return;
	const auto began = [&node, &press](const Touch &touch) {
		const auto tapArea = press.within.lock();
		return node.canBeTouchedAt(touch.at) && (!tapArea || tapArea->containsPoint(touch.at));
	};
	const auto ended = [&press](const Touch &touch) {
		if(isTap(touch))
			callIfSet(press.click);
	};
	addListener(node, {.began = began, .ended = ended});
}

void Button::addCardClickHandler(Node &card, Handler onTap)
{
	constexpr float SLACK = 30;
	auto &press = card.attachedData<Press>();
	press.click = std::move(onTap);
	if(std::exchange(press.clicks, true))
		return;
	const auto strayed = std::make_shared<bool>();
	const auto far = [](const Touch &touch) { return touch.at.distance(touch.start) >= SLACK; };
	const auto began = [&card, strayed](const Touch &touch) {
		*strayed = false;
		return card.canBeTouchedAt(touch.at);
	};
	const auto moved = [=](const Touch &touch) { *strayed = *strayed || far(touch); };
	const auto ended = [=, &press](const Touch &touch) {
		if(!touch.cancelled && !*strayed && !far(touch))
			callIfSet(press.click);
	};
	addListener(card, {.began = began, .moved = moved, .ended = ended, .swallows = false});
}

bool Button::hasTapHandler(Node &node)
{
	return bool(node.attachedData<Press>().click);
}

void Button::addTouchHandler(Node &node, Handler onTouch)
{
	auto &press = node.attachedData<Press>();
	press.touch = std::move(onTouch);
	if(std::exchange(press.touches, true))
		return;
	const auto test = [&node, &press](const Touch &touch) {
		if(node.canBeTouchedAt(touch.at))
			callIfSet(press.touch);
		return true;
	};
	addListener(node, {.began = test, .moved = test, .swallows = false});
}

void Button::registerLongPressHandler(Node &node, LongPress longPress)
{
	if(std::exchange(node.attachedData<Press>().holds, true))
		return;
	const auto hold = std::make_shared<Hold>();
	hold->what = std::move(longPress);
	the<LongPresses>().latest = hold;
	const auto began = [&node, hold](const Touch &touch) {
		if(!node.canBeTouchedAt(touch.at))
			return false;
		hold->begin();
		return true;
	};
	const auto moved = [hold](const Touch &touch) { hold->move(touch); };
	const auto ended = [hold](const Touch &touch) {
		hold->moved = hold->moved || touch.cancelled;
		hold->end();
	};
	addListener(node, {.began = began, .moved = moved, .ended = ended, .swallows = false});
}

void Button::cancel_long_press()
{
	if(const auto hold = the<LongPresses>().latest.lock())
		hold->end();
}

void Button::removeEventListener(Node &node)
{
	auto &press = node.attachedData<Press>();
	for(TouchListener *listener : press.listeners)
		node.removeTouchListener(*listener);
	press = {};
}
