#pragma once
#include "ui/Screen.h"

// The spirit that a sacred weapon's first star requires, and where to find it. Nothing in the game opens this screen.
class SacredWeaponAdviceUI : public Screen<SacredWeaponAdviceUI> {
public:
	static constexpr const char *NAME = "SacredWeaponAdviceUI";
	SacredWeaponAdviceUI(int weapon, bool titled) : weapon(weapon), titled(titled) {}

	void initUI() override;

private:
	const int weapon;
	const bool titled;
};
