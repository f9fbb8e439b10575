/*
 * Turns the raw touches of a node into clicks, card clicks, plain touches and long presses. The
 * handlers for clicks and touches sit in a `Press` attached to the node, and the listeners read
 * them there at the time of the touch. So a new handler replaces the old one without a second
 * listener, which the flags in `Press` prevent. A long press keeps its state in a `Hold` that its
 * listener lambdas share. `removeEventListener` undoes all of this, so that a node can be set up
 * afresh.
 */
#include "ui/widgets/Button.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include "engine/Timers.h"
#include "engine/Touch.h"
#include <utility>

namespace {
constexpr float MAX_TAP_MOVE = 10; // a finger that moves farther doesn't tap
constexpr double HOLD_INTERVAL = 0.1; // seconds between two checks of a long press

// The press handlers of a node.
struct Press {
	Button::Handler onClick, onTouch;
	std::weak_ptr<const Node> tapArea;
	// `init`, `addClickHandler` and `addCardClickHandler` share the first flag. Whichever runs
	// first adds the listener, and with it the limit for movement.
	bool hasClickListener = false, hasTouchListener = false, hasLongPressListener = false;
	std::vector<TouchListener *> listeners;
};

void addListener(Node &node, TouchHandlers handlers)
{
	node.attachedData<Press>().listeners.push_back(&node.addTouchListener(std::move(handlers)));
}

bool isTap(const Touch &touch)
{
	// Exactly 10 units is already too far.
	return !touch.cancelled && touch.at.distance(touch.start) < MAX_TAP_MOVE;
}

// A long press, from touching the node to letting it go.
struct Hold : std::enable_shared_from_this<Hold> {
	Button::LongPress handlers;
	Timer timer; // runs until the press is long enough
	double secondsHeld = 0;
	bool isPressed = false;
	bool isLong = false; // whether `onHold` was called with true
	bool hasMovedAway = false;

	void begin()
	{
		isPressed = true;
		isLong = hasMovedAway = false;
		secondsHeld = 0;
		if(handlers.onHold)
			timer = the<Timers>().every(HOLD_INTERVAL, [this](double dt) { wait(dt); });
	}
	void wait(double dt)
	{
		secondsHeld += dt;
		// A press of exactly `delay` seconds isn't long yet. The time grows in steps, so `onHold`
		// may come about one interval late.
		if(secondsHeld <= handlers.delay)
			return;
		const auto self = shared_from_this(); // the handler may remove the node
		// From here on `move` returns early, so a finger that wanders after this moment doesn't
		// spoil the long press.
		timer.stop();
		isLong = true;
		handlers.onHold(true);
	}
	void move(const Touch &touch)
	{
		const Vec2 movement = touch.at - touch.start;
		// Measured for each axis, unlike in `isTap`: a movement of (9, 9) is still here, although
		// its distance is 12.7.
		const bool isStill = std::abs(movement.x) <= MAX_TAP_MOVE && std::abs(movement.y) <= MAX_TAP_MOVE;
		if(isStill || !timer.isRunning())
			return;
		// Such a press is neither long nor short, so `end` will call no handler.
		timer.stop();
		hasMovedAway = true;
	}
	void end()
	{
		timer.stop();
		// `cancel_long_press` may already have ended the press before the finger is lifted.
		if(!isPressed)
			return;
		isPressed = false;

		const bool wasLong = isLong;
		// Both flags are cleared before a handler runs, so a handler that cancels the press
		// doesn't end it a second time.
		isLong = false;
		if(wasLong)
			handlers.onHold(false);
		else if(!hasMovedAway)
			callIfSet(handlers.onShortPress);
	}
};

struct LongPresses {
	// Weak, so that it doesn't keep the handlers alive when the node's listener is gone.
	std::weak_ptr<Hold> latest;
};
}

Sprite &Button::init(Sprite &sprite, const std::string &normal, const std::string &selected)
{
	// This also drops a click handler that was set before, so set the action after `init`.
	removeEventListener(sprite);
	auto &press = sprite.attachedData<Press>();
	press.hasClickListener = true; // so `addClickHandler` only sets the handler, and the listener below calls it

	const auto began = [&sprite, selected](const Touch &touch) {
		if(!sprite.canBeTouchedAt(touch.at))
			return false;
		sprite.setFrame(selected);
		return true;
	};
	const auto ended = [&sprite, &press, normal](const Touch &touch) {
		// The normal frame returns however the touch ends; only the click depends on `isTap`.
		sprite.setFrame(normal);
		if(isTap(touch))
			callIfSet(press.onClick);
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
	press.onClick = std::move(onTap);
	press.tapArea = tapArea ? tapArea->weak_from_this() : std::weak_ptr<const Node>();
	if(press.hasClickListener)
		return;
	press.hasClickListener = true;

	const auto began = [&node, &press](const Touch &touch) {
		// If the other node no longer exists, `lock` gives null and the whole node counts, as if
		// no area had been given.
		const auto tapArea = press.tapArea.lock();
		return node.canBeTouchedAt(touch.at) && (!tapArea || tapArea->containsPoint(touch.at));
	};
	const auto ended = [&press](const Touch &touch) {
		if(isTap(touch))
			callIfSet(press.onClick);
	};
	addListener(node, {.began = began, .ended = ended});
}

void Button::addCardClickHandler(Node &card, Handler onTap)
{
	constexpr float MAX_MOVE = 30;
	auto &press = card.attachedData<Press>();
	press.onClick = std::move(onTap);
	if(press.hasClickListener)
		return;
	press.hasClickListener = true;

	const auto wasDragged = std::make_shared<bool>(); // stays true if the finger returns to its first position
	const auto isFar = [](const Touch &touch) { return touch.at.distance(touch.start) >= MAX_MOVE; };
	const auto began = [&card, wasDragged](const Touch &touch) {
		*wasDragged = false;
		return card.canBeTouchedAt(touch.at);
	};
	const auto moved = [=](const Touch &touch) { *wasDragged = *wasDragged || isFar(touch); };
	// A finger that moves 40 units and comes back doesn't click, but one that ends 20 units away
	// does.
	const auto ended = [=, &press](const Touch &touch) {
		if(!touch.cancelled && !*wasDragged && !isFar(touch))
			callIfSet(press.onClick);
	};
	addListener(card, {.began = began, .moved = moved, .ended = ended, .swallows = false});
}

bool Button::hasTapHandler(Node &node)
{
	return bool(node.attachedData<Press>().onClick);
}

void Button::addTouchHandler(Node &node, Handler onTouch)
{
	auto &press = node.attachedData<Press>();
	press.onTouch = std::move(onTouch);
	if(press.hasTouchListener)
		return;
	press.hasTouchListener = true;

	// Serves both the start and the moves, so each new position is tested against the node again.
	const auto callIfTouched = [&node, &press](const Touch &touch) {
		if(node.canBeTouchedAt(touch.at))
			callIfSet(press.onTouch);
		return true;
	};
	addListener(node, {.began = callIfTouched, .moved = callIfTouched, .swallows = false});
}

void Button::registerLongPressHandler(Node &node, LongPress longPress)
{
	auto &press = node.attachedData<Press>();
	if(press.hasLongPressListener)
		return;
	press.hasLongPressListener = true;

	const auto hold = std::make_shared<Hold>();
	hold->handlers = std::move(longPress);
	the<LongPresses>().latest = hold;

	const auto began = [&node, hold](const Touch &touch) {
		if(!node.canBeTouchedAt(touch.at))
			return false;
		hold->begin();
		return true;
	};
	const auto moved = [hold](const Touch &touch) { hold->move(touch); };
	const auto ended = [hold](const Touch &touch) {
		// A cancelled touch must not count as a short press, but a long one still gets its
		// `onHold(false)`.
		hold->hasMovedAway = hold->hasMovedAway || touch.cancelled;
		hold->end();
	};
	addListener(node, {.began = began, .moved = moved, .ended = ended, .swallows = false});
}

void Button::cancel_long_press()
{
	// Has the effect of lifting the finger: a long press gets `onHold(false)`, and one that is
	// still short and hasn't moved away calls `onShortPress`.
	if(const auto hold = the<LongPresses>().latest.lock())
		hold->end();
}

void Button::removeEventListener(Node &node)
{
	auto &press = node.attachedData<Press>();
	for(TouchListener *listener : press.listeners)
		node.removeTouchListener(*listener);
	// Resets the flags together with the handlers; otherwise a later registration would find its
	// flag set and add no listener.
	press = {};
}
