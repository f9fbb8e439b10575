#pragma once
#include "engine/Sprite.h"

// A sprite with frames for its normal, selected and disabled state, drawn at one size.
class SpriteButton : public Sprite {
public:
	SpriteButton(Size size, const std::string &normal, const std::string &selected = {},
				 const std::string &disabled = {});

	void setSelected(bool to);
	void setEnabled(bool disables); // beware: true disables the button
	void setClickHandler(std::function<void()> onClick);

private:
	enum class State { normal, selected, disabled };
	void setState(State newState);
	void showFrame(const std::string &name);

	const Size fixedSize;
	const std::string normal, selected, disabled;
	State state = State::normal;
	std::function<void()> click;
};
