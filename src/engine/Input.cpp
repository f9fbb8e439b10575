/*
 * Collects input events in a queue and handles them together when handleQueuedEvents is called.
 * Each event goes on to the touch dispatcher, to a signal or into the sets of gamepad buttons, and
 * some key presses go to several of these. The button sets move on by one frame before the events
 * are handled, since pressPadButton compares with the last frame.
 */
#include "engine/Input.h"
#include "engine/Errors.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
// The keys that act as buttons of a gamepad.
const std::map<std::string, std::string> PAD_BUTTONS = {{"up", "up"},
														{"w", "up"},
														{"down", "down"},
														{"s", "down"},
														{"left", "left"},
														{"a", "left"},
														{"right", "right"},
														{"d", "right"},
														{"j", "buttonB"},
														{"k", "buttonA"},
														{"l", "buttonY"},
														{"u", "buttonX"},
														{"i", "rightTrigger"},
														{"o", "rightShoulder"},
														{"return", "buttonStart"},
														{"escape", "buttonBack"}};
}

Input::Input() = default;
Input::~Input() = default;

void Input::beginTyping(TextFocus newFocus)
{
	// The focus is emptied before the callback and set after it, so a callback that calls
	// endTyping can't remove the new focus.
	const auto oldFocus = std::exchange(textFocus, std::nullopt);
	if(oldFocus)
		oldFocus->onLost();
	textFocus = std::move(newFocus);
}

void Input::handleQueuedEvents()
{
	// Events that a handler queues land in the emptied queue and wait for the next call.
	const auto events = std::move(queue);
	queue.clear();
	buttonsLastFrame = buttonsThisFrame;
	buttonsThisFrame = buttonsNextFrame;
	buttonsNextFrame.clear();
	for(auto &event : events)
		callSafely([&] { handleEvent(event); });

	// Add the buttons that are still held down, except for second presses.
	for(auto &button : heldButtons)
		if(!buttonsNextFrame.contains(button))
			buttonsThisFrame.insert(button);
}

void Input::pressPadButton(const std::string &button)
{
	// A repeated keyDown of a held button isn't a new press. Example: a button pressed in frame 1
	// is released and pressed in frame 2; frame 2 then reports it as up and frame 3 as down.
	const bool isNewPress = heldButtons.insert(button).second;
	const bool isSecondPress = isNewPress && buttonsLastFrame.contains(button);
	if(isSecondPress)
		buttonsNextFrame.insert(button);
	else
		buttonsThisFrame.insert(button);
}

void Input::queueEvent(QueuedEvent event)
{
	queue.push_back(std::move(event));
}

void Input::handleEvent(const QueuedEvent &event)
{
	auto &touches = the<TouchDispatcher>();
	const auto pad = PAD_BUTTONS.find(event.text);
	switch(event.kind) {
	case Kind::began:
		touchBeforeLatest = latestTouch;
		latestTouch = {event.at, the<Theatre>().engineTime()};
		onTouch(event.at);
		return touches.beginTouch(event.finger, event.at);
	case Kind::moved: return touches.moveTouch(event.finger, event.at);
	case Kind::ended: return touches.endTouch(event.finger, event.at);
	case Kind::cancelled: return touches.cancelAllTouches();
	case Kind::keyDown:
		if(pad != PAD_BUTTONS.end() && !isTyping())
			pressPadButton(pad->second);
		if(accelerometer && event.text == "space") {
			// The first press sends -3, the next one 3.
			shakeSide = -shakeSide;
			onAcceleration(3 * shakeSide, 0, 0);
		}
		return onKeyPressed(event.text);
	// Unlike the press, the release also counts while typing, or a key held since before would
	// stay down.
	case Kind::keyUp:
		if(pad != PAD_BUTTONS.end())
			heldButtons.erase(pad->second);
		return onKeyReleased(event.text);
	case Kind::padDown: return pressPadButton(event.text);
	case Kind::padUp: heldButtons.erase(event.text); return;
	case Kind::text: return onText(event.text);
	case Kind::composing: return onComposing(event.text);
	case Kind::shaken:
		if(accelerometer)
			onAcceleration(event.at.x, event.at.y, event.z);
		return;
	}
}
