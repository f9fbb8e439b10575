#include "ui/widgets/SpriteButton.h"
#include "core/Log.h"
#include "engine/Signal.h"
#include "engine/Touch.h"

SpriteButton::SpriteButton(Size size, const std::string &normal, const std::string &selected,
						   const std::string &disabled)
	: fixedSize(size), normal(normal), selected(selected), disabled(disabled)
{
	setState(State::normal);

	const auto began = [this](const Touch &touch) {
		if(state == State::disabled || !canBeTouchedAt(touch.at))
			return false;
		showFrame(this->selected);
		return true;
	};
	const auto ended = [this](const Touch &touch) {
		if(state == State::disabled)
			return;
		setState(state); // shows its frame again
		if(!touch.cancelled)
			callIfSet(click);
	};
	addTouchListener({.began = began, .ended = ended, .swallows = false});
}

void SpriteButton::setState(State newState)
{
	state = newState;
	switch(newState) {
	case State::normal: return showFrame(normal);
	case State::selected: return showFrame(selected);
	case State::disabled: return showFrame(disabled);
	}
}

void SpriteButton::showFrame(const std::string &name)
{
	if(name.empty())
		return;
	setFrame(name);
	stretchTo(fixedSize);
}

void SpriteButton::setSelected(bool to)
{
	setState(to ? State::selected : State::normal);
}

void SpriteButton::setEnabled(bool disables)
{
	setState(disables ? State::disabled : State::normal);
}

void SpriteButton::setClickHandler(std::function<void()> onClick)
{
	if(!onClick)
		return ccerr("handler must be function type");
	click = std::move(onClick);
}
