#pragma once
#include "ui/Screen.h"

// A sacred weapon that sleeps, and what waking it takes.
class SacredWeaponActivateUI : public Screen<SacredWeaponActivateUI> {
public:
	static constexpr const char *NAME = "SacredWeaponActivateUI";
	explicit SacredWeaponActivateUI(int weapon) : weapon(weapon) {}

	void initUI() override;

private:
	void activate();

	const int weapon;
};
