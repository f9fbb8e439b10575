#pragma once
#include "ui/Screen.h"

// The rewards of a run. However the screen closes, it leads back to town.
class AbyssResultUI : public Screen<AbyssResultUI> {
public:
	static constexpr const char *NAME = "AbyssResultUI";

	void initUI() override;
	void hideCompletely() override;
};
