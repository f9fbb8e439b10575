#pragma once
#include "ui/Screen.h"

// A sacred weapon has woken: it has torn the scroll that held it.
class SacredWeaponActivateSuccessUI : public Screen<SacredWeaponActivateSuccessUI> {
public:
	static constexpr const char *NAME = "SacredWeaponActivateSuccessUI";
	explicit SacredWeaponActivateSuccessUI(int weapon) : weapon(weapon) {}

	void initUI() override;

private:
	const int weapon;
};
