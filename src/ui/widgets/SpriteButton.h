#pragma once
#include "engine/Sprite.h"

// A sprite that can be tapped, with frames for its normal, selected and disabled state, drawn at one size. No screen
// uses it so far; they use Button, or menu items in their layouts.
class SpriteButton : public Sprite {
public:
	SpriteButton(Size size, const std::string &normalFrame, const std::string &selectedFrame = {},
				 const std::string &disabledFrame = {});

	void setSelected(bool selected);
	// Careful: true DISABLES the button, and false enables it. This is intended: like setSelected(true), it switches
	// the button to a special state.
	void setEnabled(bool disabled);
	void setClickHandler(std::function<void()> onClick);

private:
	enum class State { normal, selected, disabled };
	void listenForTouches();
	void setState(State newState);
	void showFrame(const std::string &name); // keeps the current frame if the name is empty

	const Size fixedSize;
	const std::string normalFrame, selectedFrame, disabledFrame;
	State state = State::normal;
	std::function<void()> click;
};
