#pragma once
#include "engine/Signal.h"
#include "engine/Touch.h"
#include <set>
#include <string>

// The player's input, which comes from the window, a script or a test. Events wait in a queue until the next tick. Keys
// have SDL's names in lower case ("a", "return", "keypad 9" ...).
class Input {
public:
	Input();
	~Input();

	void touchBegan(int finger, Vec2 at) { push({Kind::began, finger, at, {}}); }
	void touchMoved(int finger, Vec2 at) { push({Kind::moved, finger, at, {}}); }
	void touchEnded(int finger, Vec2 at) { push({Kind::ended, finger, at, {}}); }
	void touchesLost() { push({Kind::lost, 0, {}, {}}); }
	void keyDown(const std::string &key) { push({Kind::keyDown, 0, {}, key}); }
	void keyUp(const std::string &key) { push({Kind::keyUp, 0, {}, key}); }
	void padDown(const std::string &button) { push({Kind::padDown, 0, {}, button}); }
	void padUp(const std::string &button) { push({Kind::padUp, 0, {}, button}); }
	void type(const std::string &text) { push({Kind::text, 0, {}, text}); }
	void compose(const std::string &unfinished) { push({Kind::composing, 0, {}, unfinished}); }
	void shake(float x, float y, float z) { push({Kind::shaken, 0, {x, y}, {}, z}); }

	// The gamepad buttons that were down in this frame, even if only briefly: up, down, left, right, buttonA, buttonB,
	// buttonX, buttonY, rightShoulder, rightTrigger, buttonStart, buttonBack. Some keys of the keyboard act as these
	// buttons. If a button was released and pressed again since the last frame, the second press is reported one frame
	// later. Otherwise the two presses would look like one.
	const std::set<std::string> &pressed() const { return seen; }

	Signal<const std::string &> onKeyPressed, onKeyReleased;
	Signal<const std::string &> onText, onComposing; // for the focused edit box
	Signal<float, float, float> onAcceleration; // in g
	bool accelerometer = false; // turns on onAcceleration; the space key then also simulates a shake

	Signal<Vec2> onTouch; // each new touch, before it is offered to the nodes
	struct Touched {
		Vec2 at;
		double time = -1; // Theatre::time()
	};
	const Touched &lastTouch() const { return touched; } // the latest touch that began
	const Touched &touchBefore() const { return touchedBefore; }

	// The edit box that has the focus. While a box has it, the window keeps the system's input method open. When
	// another box gets the focus, the callback of the old one is called first.
	struct Typist {
		Rect at; // in world coordinates; the input method shows its suggestions there
		std::function<void()> leave;
	};
	bool typing() const { return typist.leave != nullptr; }
	Rect typingAt() const { return typist.at; }
	void beginTyping(Typist next);
	void endTyping() { typist = {}; }

	void deliver();

private:
	enum class Kind { began, moved, ended, lost, keyDown, keyUp, padDown, padUp, text, composing, shaken };
	struct Happening {
		Kind kind;
		int finger;
		Vec2 at;
		std::string text;
		float z = 0;
	};
	void push(Happening it);
	void handle(const Happening &it);
	void press(const std::string &button);

	std::vector<Happening> queue;
	// Gamepad buttons: down now, down in this frame, down in the last frame, and to be reported in the next frame.
	std::set<std::string> held, seen, before, again;
	Touched touched, touchedBefore;
	float shakeSide = 1; // direction of the space key's last shake, 1 or -1
	Typist typist;
};
