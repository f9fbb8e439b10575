#pragma once
#include "engine/Signal.h"
#include "engine/Touch.h"
#include <set>
#include <string>

// What the player's hands do, from the window, a script or a test. It is kept until the next tick, which hands it on.
// Keys have SDL's names in lower case ("a", "return", "keypad 9" ...).
class Input {
public:
	Input();
	~Input();

	void touchBegan(int finger, Vec2 at) { push({Kind::began, finger, at, {}}); }
	void touchMoved(int finger, Vec2 at) { push({Kind::moved, finger, at, {}}); }
	void touchEnded(int finger, Vec2 at) { push({Kind::ended, finger, at, {}}); }
	void touchesLost() { push({Kind::lost, 0, {}, {}}); } // none of them presses anything
	void keyDown(const std::string &key) { push({Kind::keyDown, 0, {}, key}); }
	void keyUp(const std::string &key) { push({Kind::keyUp, 0, {}, key}); }
	void padDown(const std::string &button) { push({Kind::padDown, 0, {}, button}); }
	void padUp(const std::string &button) { push({Kind::padUp, 0, {}, button}); }
	void type(const std::string &text) { push({Kind::text, 0, {}, text}); }
	void compose(const std::string &unfinished) { push({Kind::composing, 0, {}, unfinished}); }
	void shake(float x, float y, float z) { push({Kind::shaken, 0, {x, y}, {}, z}); }

	// The buttons of a gamepad that were down in this frame, however shortly: up, down, left, right, buttonA, buttonB,
	// buttonX, buttonY, rightShoulder, rightTrigger, buttonStart, buttonBack. Keys of the keyboard fill the same set.
	// One that was let go and pressed again since the last frame comes a frame later, else both would be one press.
	const std::set<std::string> &pressed() const { return seen; }

	Signal<const std::string &> onKeyPressed, onKeyReleased;
	Signal<const std::string &> onText, onComposing; // for the edit box that has the focus
	Signal<float, float, float> onAcceleration; // in g
	bool accelerometer = false; // the space key then shakes, too

	Signal<Vec2> onTouch; // each new touch, before any node is offered it
	struct Touched {
		Vec2 at;
		double time = -1; // of the theatre
	};
	const Touched &lastTouch() const { return touched; } // where a finger came down last
	const Touched &touchBefore() const { return touchedBefore; }

	// The edit box that has the focus; the window then turns the system's input method on. Another one takes its place.
	struct Typist {
		Rect at; // in the world: the input method shows its choices there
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
	std::set<std::string> held, seen, before, again; // now; in this frame, in the last one, only in the next one
	Touched touched, touchedBefore;
	float shakeSide = 1; // to which the space key shook last
	Typist typist;
};
