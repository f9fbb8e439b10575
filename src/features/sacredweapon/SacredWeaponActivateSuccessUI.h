/*
 * Declares the screen for a weapon that was just activated; the weapon's id is fixed at
 * construction.
 */
#pragma once
#include "ui/Screen.h"

class SacredWeaponActivateSuccessUI : public Screen<SacredWeaponActivateSuccessUI> {
public:
	static constexpr const char *NAME = "SacredWeaponActivateSuccessUI";
	explicit SacredWeaponActivateSuccessUI(int weapon) : weapon(weapon) {}

	void initUI() override;

private:
	const int weapon;
};
