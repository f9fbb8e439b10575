#include "ui/widgets/SpriteButton.h"
#include "core/Log.h"
#include "engine/Signal.h"
#include "engine/Touch.h"

SpriteButton::SpriteButton(Size size, const std::string &normal, const std::string &selected,
						   const std::string &disabled)
	: fixed(size), normal(normal), selected(selected), disabled(disabled)
{
	enter(State::normal);
	addTouchListener({.began =
						  [this](const Touch &touch) {
							  if(state == State::disabled || !canBeTouchedAt(touch.at))
								  return false;
							  showFrame(this->selected);
							  return true;
						  },
					  .ended =
						  [this](const Touch &touch) {
							  if(state == State::disabled)
								  return;
							  enter(state);
							  if(!touch.cancelled)
								  callIfSet(click);
						  },
					  .swallows = false});
}

void SpriteButton::enter(State next)
{
	state = next;
	showFrame(next == State::normal ? normal : next == State::selected ? selected : disabled);
}

void SpriteButton::showFrame(const std::string &name)
{
	if(name.empty())
		return;
	setFrame(name);
	stretchTo(fixed);
}

void SpriteButton::setSelected(bool to)
{
	enter(to ? State::selected : State::normal);
}

void SpriteButton::setEnabled(bool disables)
{
	enter(disables ? State::disabled : State::normal);
}

void SpriteButton::setClickHandler(std::function<void()> to)
{
	if(!to)
		return ccerr("handler must be function type");
	click = std::move(to);
}
