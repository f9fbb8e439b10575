#include "engine/WindowInput.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include <SDL.h>

namespace {
constexpr int MOUSE = 0; // finger number of the mouse
constexpr int TRIGGER_PULLED = 16000, STICK_TILTED = 12000; // thresholds for axis values, which go up to 32767
constexpr float PIXELS_TO_G = 0.08f; // turns the mouse's movement into an acceleration, to simulate a shaken phone

const std::map<int, const char *> BUTTONS = {{SDL_CONTROLLER_BUTTON_A, "buttonA"},
											 {SDL_CONTROLLER_BUTTON_B, "buttonB"},
											 {SDL_CONTROLLER_BUTTON_X, "buttonX"},
											 {SDL_CONTROLLER_BUTTON_Y, "buttonY"},
											 {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, "rightShoulder"},
											 {SDL_CONTROLLER_BUTTON_START, "buttonStart"},
											 {SDL_CONTROLLER_BUTTON_BACK, "buttonBack"},
											 {SDL_CONTROLLER_BUTTON_DPAD_UP, "up"},
											 {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "down"},
											 {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "left"},
											 {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "right"}};

// Converts a position in the window to design units. The arguments are shares of the window's size, with y pointing
// down.
Vec2 toDesignUnits(float shareX, float shareY)
{
	const Size visible = the<Theatre>().visibleSize();
	return {shareX * visible.width, (1 - shareY) * visible.height};
}

void setButtonDown(const std::string &button, bool down)
{
	down ? the<Input>().padDown(button) : the<Input>().padUp(button);
}

// Letters and symbols are identified by their position and have the names of an American keyboard. So the game's keys
// are in the same place on a French or Russian keyboard.
std::string keyName(const SDL_Keysym &key)
{
	const bool writes = key.sym > SDLK_SPACE && !(key.sym & SDLK_SCANCODE_MASK);
	std::string name = writes ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
	std::transform(name.begin(), name.end(), name.begin(),
				   [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
	return name;
}
}

void WindowInput::handle(const SDL_Event &event)
{
	auto &input = the<Input>();
	switch(event.type) {
	case SDL_KEYDOWN:
		if(event.key.repeat && !isTyping)
			return;
		return input.keyDown(keyName(event.key.keysym));
	case SDL_KEYUP: return input.keyUp(keyName(event.key.keysym));
	case SDL_TEXTINPUT: return input.typeText(event.text.text);
	case SDL_TEXTEDITING: return input.composeText(event.edit.text);
	case SDL_TEXTEDITING_EXT: // a long composition
		input.composeText(event.editExt.text);
		return SDL_free(event.editExt.text);
	case SDL_FINGERDOWN:
	case SDL_FINGERMOTION:
	case SDL_FINGERUP: return handleFinger(event);
	case SDL_MOUSEBUTTONDOWN:
	case SDL_MOUSEBUTTONUP:
	case SDL_MOUSEMOTION: return handleMouse(event);
	case SDL_WINDOWEVENT: // SDL releases the keys when the focus is lost, but not the mouse
		if(event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
			input.cancelTouches();
		return;
	default: return handleGamepad(event);
	}
}

// ---------------------------------------------------------------- mouse and fingers

Size WindowInput::windowSize() const
{
	int width = 0, height = 0;
	SDL_GetWindowSize(window, &width, &height);
	return {float(std::max(1, width)), float(std::max(1, height))};
}

void WindowInput::handleMouse(const SDL_Event &event)
{
	auto &input = the<Input>();
	const Size size = windowSize();
	const auto place = [&](int x, int y) { return toDesignUnits(x / size.width, y / size.height); };
	if(event.motion.which == SDL_TOUCH_MOUSEID) // SDL's copy of a finger event
		return;
	if(event.type == SDL_MOUSEMOTION) {
		if(event.motion.state & SDL_BUTTON_LMASK)
			input.touchMoved(MOUSE, place(event.motion.x, event.motion.y));
		if(input.accelerometer)
			input.shakeDevice(event.motion.xrel * PIXELS_TO_G, event.motion.yrel * PIXELS_TO_G, 0);
		return;
	}
	if(event.button.button != SDL_BUTTON_LEFT)
		return;
	const Vec2 at = place(event.button.x, event.button.y);
	event.type == SDL_MOUSEBUTTONDOWN ? input.touchBegan(MOUSE, at) : input.touchEnded(MOUSE, at);
}

void WindowInput::handleFinger(const SDL_Event &event)
{
	auto &input = the<Input>();
	const int finger = fingerNumber(event.tfinger.fingerId);
	const Vec2 at = toDesignUnits(event.tfinger.x, event.tfinger.y);
	if(event.type == SDL_FINGERDOWN)
		return input.touchBegan(finger, at);
	if(event.type == SDL_FINGERMOTION)
		return input.touchMoved(finger, at);
	input.touchEnded(finger, at);
	fingers.erase(event.tfinger.fingerId);
}

int WindowInput::fingerNumber(int64_t id)
{
	const auto known = fingers.find(id);
	if(known != fingers.end())
		return known->second;
	int free = MOUSE + 1;
	while(std::any_of(fingers.begin(), fingers.end(), [&](auto &finger) { return finger.second == free; }))
		free++;
	return fingers[id] = free;
}

// ---------------------------------------------------------------- gamepads

void WindowInput::handleGamepad(const SDL_Event &event)
{
	switch(event.type) {
	case SDL_CONTROLLERDEVICEADDED:
		if(SDL_GameController *pad = SDL_GameControllerOpen(event.cdevice.which))
			pads[SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad))] = {
				pad, [](void *it) { SDL_GameControllerClose(static_cast<SDL_GameController *>(it)); }};
		return;
	case SDL_CONTROLLERDEVICEREMOVED: pads.erase(event.cdevice.which); return;
	case SDL_CONTROLLERBUTTONDOWN:
	case SDL_CONTROLLERBUTTONUP:
		if(const auto button = BUTTONS.find(event.cbutton.button); button != BUTTONS.end())
			setButtonDown(button->second, event.type == SDL_CONTROLLERBUTTONDOWN);
		return;
	case SDL_CONTROLLERAXISMOTION: return handleAxis(event.caxis.which, event.caxis.axis, event.caxis.value);
	}
}

void WindowInput::handleAxis(int pad, int axis, int value)
{
	switch(axis) {
	case SDL_CONTROLLER_AXIS_TRIGGERRIGHT: return setAxisButton(pad, "rightTrigger", value > TRIGGER_PULLED);
	case SDL_CONTROLLER_AXIS_LEFTX:
		setAxisButton(pad, "left", value < -STICK_TILTED);
		return setAxisButton(pad, "right", value > STICK_TILTED);
	case SDL_CONTROLLER_AXIS_LEFTY:
		setAxisButton(pad, "up", value < -STICK_TILTED);
		return setAxisButton(pad, "down", value > STICK_TILTED);
	}
}

// Presses or releases the button that a stick or trigger stands for, but only if its state has changed. A resting stick
// keeps sending events. They must not release the button while the direction pad or another gamepad holds it down.
void WindowInput::setAxisButton(int pad, const std::string &button, bool pressed)
{
	const std::pair its(pad, button);
	if(pressed ? pressedAxisButtons.insert(its).second : pressedAxisButtons.erase(its) > 0)
		setButtonDown(button, pressed);
}

// ---------------------------------------------------------------- typing

void WindowInput::updateTextInput()
{
	const auto &input = the<Input>();
	const Rect at = input.focusedEditBoxArea();
	if(input.isTyping() == isTyping && at == focusedEditBoxArea)
		return;
	isTyping = input.isTyping();
	focusedEditBoxArea = at;
	SDL_StopTextInput(); // otherwise an unfinished word would continue in the next box
	if(!isTyping)
		return;
	const float visible = the<Theatre>().visibleSize().height, scale = windowSize().height / visible;
	const SDL_Rect box = {int(at.x * scale), int((visible - at.top()) * scale), int(at.width * scale),
						  int(at.height * scale)};
	SDL_SetTextInputRect(&box); // the input method shows its suggestions beside it
	SDL_StartTextInput();
}
