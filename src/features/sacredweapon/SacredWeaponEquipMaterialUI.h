#pragma once
#include "features/sacredweapon/SacredWeaponController.h"
#include "ui/Screen.h"

// Shows a material with its attributes. A button puts it into its slot of the weapon, unless it is there already.
class SacredWeaponEquipMaterialUI : public Screen<SacredWeaponEquipMaterialUI> {
public:
	static constexpr const char *NAME = "SacredWeaponEquipMaterialUI";
	explicit SacredWeaponEquipMaterialUI(SacredSlot slot, bool viewOnly = false) : slot(slot), viewOnly(viewOnly) {}

	void initUI() override;

private:
	void showAttributes();
	void equipMaterial();

	const SacredSlot slot;
	const bool viewOnly;
};
