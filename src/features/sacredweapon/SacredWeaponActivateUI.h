#pragma once
#include "ui/Screen.h"

// An inactive sacred weapon, and what its activation requires.
class SacredWeaponActivateUI : public Screen<SacredWeaponActivateUI> {
public:
	static constexpr const char *NAME = "SacredWeaponActivateUI";
	explicit SacredWeaponActivateUI(int weapon) : weapon(weapon) {}

	void initUI() override;

private:
	void activate();

	const int weapon;
};
