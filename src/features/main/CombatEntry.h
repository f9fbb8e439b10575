#pragma once
#include "ui/Screen.h"

// Menu of the four duel modes: shows which modes are open, and how many fights are left today.
class CombatEntry : public Screen<CombatEntry> {
public:
	static constexpr const char *NAME = "CombatEntry";
	static const int MODES[4]; // function ids, in the order of their buttons

	void initUI() override;

private:
	void initModeButton(int slot, int functionId);
	void updateLiveEvents();
};
