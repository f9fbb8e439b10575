/*
 * Shows one of three frames according to a state, and calls a handler when a touch that began on
 * the button ends without being cancelled. Pressing only swaps the frame and leaves the state
 * alone, so the end of the touch can restore the right picture from it.
 */
#include "ui/widgets/SpriteButton.h"
#include "core/Log.h"
#include "engine/Signal.h"
#include "engine/Touch.h"

SpriteButton::SpriteButton(Size size, const std::string &normalFrame, const std::string &selectedFrame,
						   const std::string &disabledFrame)
	: fixedSize(size), normalFrame(normalFrame), selectedFrame(selectedFrame), disabledFrame(disabledFrame)
{
	setState(State::normal);
	listenForTouches();
}

void SpriteButton::listenForTouches()
{
	const auto began = [this](const Touch &touch) {
		if(state == State::disabled || !canBeTouchedAt(touch.at))
			return false;
		showFrame(selectedFrame);
		return true;
	};
	const auto ended = [this](const Touch &touch) {
		// The button may have been disabled during the touch; then it keeps its disabled frame and
		// no click follows.
		if(state == State::disabled)
			return;
		// Done before the click, so that a state set by the handler isn't overwritten.
		setState(state); // the touch has changed the frame, but not the state
		if(!touch.cancelled)
			callIfSet(click);
	};
	addTouchListener({.began = began, .ended = ended, .swallows = false});
}

void SpriteButton::setState(State newState)
{
	state = newState;
	switch(newState) {
	case State::normal: return showFrame(normalFrame);
	case State::selected: return showFrame(selectedFrame);
	case State::disabled: return showFrame(disabledFrame);
	}
}

void SpriteButton::showFrame(const std::string &name)
{
	// With only a normal frame given, the button therefore looks the same in all states.
	if(name.empty())
		return;
	setFrame(name);
	// Repeated after each change of frame, so that frames of different sizes fill the same area.
	stretchTo(fixedSize);
}

void SpriteButton::setSelected(bool selected)
{
	setState(selected ? State::selected : State::normal);
}

void SpriteButton::setEnabled(bool disabled)
{
	setState(disabled ? State::disabled : State::normal);
}

void SpriteButton::setClickHandler(std::function<void()> onClick)
{
	if(!onClick) // the previous handler stays
		return ccerr("handler must be function type");
	click = std::move(onClick);
}
