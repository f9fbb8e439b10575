#pragma once
#include "ui/Screen.h"

// Presents a sacred weapon that the player has just activated.
class SacredWeaponActivateSuccessUI : public Screen<SacredWeaponActivateSuccessUI> {
public:
	static constexpr const char *NAME = "SacredWeaponActivateSuccessUI";
	explicit SacredWeaponActivateSuccessUI(int weapon) : weapon(weapon) {}

	void initUI() override;

private:
	const int weapon;
};
