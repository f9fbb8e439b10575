#pragma once
#include "engine/Signal.h"
#include "engine/Touch.h"
#include <optional>
#include <set>
#include <string>

// The player's input, which comes from the window, a script or a test. Events wait in a queue until the next tick. Keys
// have SDL's names in lower case ("a", "return", "keypad 9" ...).
class Input {
public:
	Input();
	~Input();

	void touchBegan(int finger, Vec2 at) { queueEvent({Kind::began, finger, at, {}}); }
	void touchMoved(int finger, Vec2 at) { queueEvent({Kind::moved, finger, at, {}}); }
	void touchEnded(int finger, Vec2 at) { queueEvent({Kind::ended, finger, at, {}}); }
	void cancelTouches() { queueEvent({Kind::cancelled, 0, {}, {}}); }
	void keyDown(const std::string &key) { queueEvent({Kind::keyDown, 0, {}, key}); }
	void keyUp(const std::string &key) { queueEvent({Kind::keyUp, 0, {}, key}); }
	void padDown(const std::string &button) { queueEvent({Kind::padDown, 0, {}, button}); }
	void padUp(const std::string &button) { queueEvent({Kind::padUp, 0, {}, button}); }
	void typeText(const std::string &text) { queueEvent({Kind::text, 0, {}, text}); }
	void composeText(const std::string &unfinishedText) { queueEvent({Kind::composing, 0, {}, unfinishedText}); }
	void shakeDevice(float x, float y, float z) { queueEvent({Kind::shaken, 0, {x, y}, {}, z}); }

	// The gamepad buttons that were down in this frame, even if only briefly: up, down, left, right, buttonA, buttonB,
	// buttonX, buttonY, rightShoulder, rightTrigger, buttonStart, buttonBack. Some keys of the keyboard act as these
	// buttons. If a button was released and pressed again since the last frame, the second press is reported one frame
	// later. Otherwise the two presses would look like one.
	const std::set<std::string> &pressedButtons() const { return buttonsThisFrame; }

	Signal<const std::string &> onKeyPressed, onKeyReleased;
	Signal<const std::string &> onText, onComposing; // for the focused edit box
	Signal<float, float, float> onAcceleration; // in g
	bool accelerometer = false; // turns on onAcceleration; the space key then also simulates a shake

	Signal<Vec2> onTouch; // each new touch, before it is offered to the nodes
	struct TimedTouch {
		Vec2 at;
		double time = -1; // as Theatre::engineTime(); -1 if there was no touch yet
	};
	const TimedTouch &lastTouch() const { return latestTouch; } // the latest touch that began
	const TimedTouch &previousTouch() const { return touchBeforeLatest; }

	// The edit box that has the focus. While a box has it, the window keeps the system's input method open. When
	// another box gets the focus, the callback of the old one is called first.
	struct TextFocus {
		Rect area; // in world coordinates; the input method shows its suggestions there
		std::function<void()> onLost;
	};
	bool isTyping() const { return textFocus.has_value(); }
	Rect focusedEditBoxArea() const { return textFocus ? textFocus->area : Rect{}; }
	void beginTyping(TextFocus newFocus);
	void endTyping() { textFocus.reset(); }

	void handleQueuedEvents();

private:
	enum class Kind { began, moved, ended, cancelled, keyDown, keyUp, padDown, padUp, text, composing, shaken };
	struct QueuedEvent {
		Kind kind;
		int finger;
		Vec2 at;
		std::string text;
		float z = 0;
	};
	void queueEvent(QueuedEvent event);
	void handleEvent(const QueuedEvent &event);
	void pressPadButton(const std::string &button);

	std::vector<QueuedEvent> queue;
	// Gamepad buttons. `heldButtons` are down at the moment. `buttonsThisFrame` also contains buttons that were
	// released again in this frame. `buttonsNextFrame` contains second presses, which are reported one frame later.
	std::set<std::string> heldButtons, buttonsThisFrame, buttonsLastFrame, buttonsNextFrame;
	TimedTouch latestTouch, touchBeforeLatest;
	// The space key simulates shaking the phone. Each press moves it to the other side: 1 or -1.
	float shakeSide = 1;
	std::optional<TextFocus> textFocus; // empty if no edit box has the focus
};
