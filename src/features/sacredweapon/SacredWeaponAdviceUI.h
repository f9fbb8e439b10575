#pragma once
#include "ui/Screen.h"

// The spirit that the first star of a sacred weapon takes, and where it is found. Nothing in the game opens it.
class SacredWeaponAdviceUI : public Screen<SacredWeaponAdviceUI> {
public:
	static constexpr const char *NAME = "SacredWeaponAdviceUI";
	SacredWeaponAdviceUI(int weapon, bool titled) : weapon(weapon), titled(titled) {}

	void initUI() override;

private:
	const int weapon;
	const bool titled;
};
