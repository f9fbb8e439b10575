#include "engine/WindowInput.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include <SDL.h>

namespace {
constexpr int MOUSE_FINGER = 0; // finger number of the mouse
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
	if(down)
		the<Input>().padDown(button);
	else
		the<Input>().padUp(button);
}

// Letters and symbols are identified by their position and have the names of an American keyboard. So the game's keys
// are in the same place on a French or Russian keyboard.
std::string keyName(const SDL_Keysym &key)
{
	const bool writesCharacter = key.sym > SDLK_SPACE && !(key.sym & SDLK_SCANCODE_MASK);
	std::string name = writesCharacter ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
	std::transform(name.begin(), name.end(), name.begin(),
				   [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }); // to lower case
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
	const bool isCopyOfFingerEvent = event.motion.which == SDL_TOUCH_MOUSEID;
	if(isCopyOfFingerEvent)
		return;

	auto &input = the<Input>();
	const Size size = windowSize();
	const auto toPosition = [&](int x, int y) { return toDesignUnits(x / size.width, y / size.height); };
	if(event.type == SDL_MOUSEMOTION) {
		if(event.motion.state & SDL_BUTTON_LMASK)
			input.touchMoved(MOUSE_FINGER, toPosition(event.motion.x, event.motion.y));
		if(input.accelerometer)
			input.shakeDevice(event.motion.xrel * PIXELS_TO_G, event.motion.yrel * PIXELS_TO_G, 0);
		return;
	}

	if(event.button.button != SDL_BUTTON_LEFT)
		return;
	const Vec2 position = toPosition(event.button.x, event.button.y);
	if(event.type == SDL_MOUSEBUTTONDOWN)
		input.touchBegan(MOUSE_FINGER, position);
	else
		input.touchEnded(MOUSE_FINGER, position);
}

void WindowInput::handleFinger(const SDL_Event &event)
{
	auto &input = the<Input>();
	const int finger = fingerNumber(event.tfinger.fingerId);
	const Vec2 position = toDesignUnits(event.tfinger.x, event.tfinger.y);
	if(event.type == SDL_FINGERDOWN)
		return input.touchBegan(finger, position);
	if(event.type == SDL_FINGERMOTION)
		return input.touchMoved(finger, position);
	input.touchEnded(finger, position);
	fingers.erase(event.tfinger.fingerId);
}

int WindowInput::fingerNumber(int64_t id)
{
	const auto known = fingers.find(id);
	if(known != fingers.end())
		return known->second;

	const auto isTaken = [&](int number) {
		return std::any_of(fingers.begin(), fingers.end(), [&](auto &finger) { return finger.second == number; });
	};
	int newNumber = MOUSE_FINGER + 1;
	while(isTaken(newNumber))
		newNumber++;
	fingers[id] = newNumber;
	return newNumber;
}

// ---------------------------------------------------------------- gamepads

void WindowInput::handleGamepad(const SDL_Event &event)
{
	switch(event.type) {
	case SDL_CONTROLLERDEVICEADDED: return addGamepad(event.cdevice.which);
	case SDL_CONTROLLERDEVICEREMOVED: pads.erase(event.cdevice.which); return;
	case SDL_CONTROLLERBUTTONDOWN:
	case SDL_CONTROLLERBUTTONUP: {
		const auto button = BUTTONS.find(event.cbutton.button);
		if(button != BUTTONS.end())
			setButtonDown(button->second, event.type == SDL_CONTROLLERBUTTONDOWN);
		return;
	}
	case SDL_CONTROLLERAXISMOTION: return handleAxis(event.caxis.which, event.caxis.axis, event.caxis.value);
	}
}

void WindowInput::addGamepad(int deviceIndex)
{
	SDL_GameController *pad = SDL_GameControllerOpen(deviceIndex);
	if(!pad)
		return;
	const auto close = [](void *pad) { SDL_GameControllerClose(static_cast<SDL_GameController *>(pad)); };
	pads[SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad))] = {pad, close};
}

void WindowInput::handleAxis(int pad, int axis, int value)
{
	constexpr int TRIGGER_PULLED = 16000, STICK_TILTED = 12000; // from these values on; the largest is 32767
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
	const std::pair padAndButton(pad, button);
	const bool wasPressed = pressedAxisButtons.contains(padAndButton);
	if(pressed == wasPressed)
		return;
	if(pressed)
		pressedAxisButtons.insert(padAndButton);
	else
		pressedAxisButtons.erase(padAndButton);
	setButtonDown(button, pressed);
}

// ---------------------------------------------------------------- typing

void WindowInput::updateTextInput()
{
	const auto &input = the<Input>();
	const Rect area = input.focusedEditBoxArea();
	if(input.isTyping() == isTyping && area == focusedEditBoxArea)
		return;
	isTyping = input.isTyping();
	focusedEditBoxArea = area;

	SDL_StopTextInput(); // otherwise an unfinished word would continue in the next box
	if(!isTyping)
		return;
	const float visibleHeight = the<Theatre>().visibleSize().height;
	const float scale = windowSize().height / visibleHeight;
	const SDL_Rect areaInWindow = {int(area.x * scale), int((visibleHeight - area.top()) * scale),
								   int(area.width * scale), int(area.height * scale)};
	SDL_SetTextInputRect(&areaInWindow); // the input method shows its suggestions beside it
	SDL_StartTextInput();
}
