#pragma once
#include "ui/Screen.h"

// Out of the dark, with what was found there. Whatever closes it leads to town.
class AbyssResultUI : public Screen<AbyssResultUI> {
public:
	static constexpr const char *NAME = "AbyssResultUI";

	void initUI() override;
	void hideCompletely() override;
};
