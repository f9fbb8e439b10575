#pragma once
#include "ui/Screen.h"

// Describes one skill of a mount. Nothing in the game opens this screen.
class ZuoqiTrainShowUI : public Screen<ZuoqiTrainShowUI> {
public:
	static constexpr const char *NAME = "ZuoqiTrainShowUI";
	ZuoqiTrainShowUI(std::string skill, std::string description)
		: skill(std::move(skill)), description(std::move(description))
	{
	}

	void initUI() override;

private:
	const std::string skill, description;
};
