#pragma once
#include "engine/Geometry.h"
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>

union SDL_Event;
struct SDL_Window;

// Passes a window's mouse, touch, keyboard and gamepad events on to the current run's Input.
class WindowInput {
public:
	explicit WindowInput(SDL_Window *window) : window(window) {}

	void handle(const SDL_Event &event);
	void updateTextInput(); // opens and closes the system's input method for edit boxes

private:
	void handleMouse(const SDL_Event &event);
	void handleFinger(const SDL_Event &event);
	void handleGamepad(const SDL_Event &event);
	void addGamepad(int deviceIndex);
	void handleAxis(int pad, int axis, int value);
	void setAxisButton(int pad, const std::string &button, bool pressed);
	Size windowSize() const; // in the units of mouse events
	int fingerNumber(int64_t id);

	SDL_Window *window;
	std::map<int64_t, int> fingers; // our finger numbers, by the system's ids
	std::map<int, std::shared_ptr<void>> pads;
	// The buttons that a stick or trigger holds down, each with the number of its gamepad.
	std::set<std::pair<int, std::string>> pressedAxisButtons;
	bool isTyping = false;
	Rect focusedEditBoxArea;
};
