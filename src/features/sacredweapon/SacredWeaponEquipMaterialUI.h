#pragma once
#include "features/sacredweapon/SacredWeaponController.h"
#include "ui/Screen.h"

// A material and what it gives; puts it into its place in the weapon, unless it lies there already.
class SacredWeaponEquipMaterialUI : public Screen<SacredWeaponEquipMaterialUI> {
public:
	static constexpr const char *NAME = "SacredWeaponEquipMaterialUI";
	explicit SacredWeaponEquipMaterialUI(SacredSlot slot, bool viewOnly = false) : slot(slot), viewOnly(viewOnly) {}

	void initUI() override;

private:
	void showGains();
	void equip();

	const SacredSlot slot;
	const bool viewOnly;
};
