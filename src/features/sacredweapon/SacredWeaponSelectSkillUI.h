#pragma once
#include "features/sacredweapon/SacredWeaponController.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// Chooses the weapon for a slot of battle skills.
class SacredWeaponSelectSkillUI : public Screen<SacredWeaponSelectSkillUI> {
public:
	static constexpr const char *NAME = "SacredWeaponSelectSkillUI";
	SacredWeaponSelectSkillUI(int slot, SacredWeaponController::Slots slots) : slot(slot), slots(std::move(slots)) {}

	void initUI() override;

private:
	void renderWeapon(ListItem &cell, int weaponId) const; // `weaponId` is 0 for an empty place
	void selectWeapon(int weaponId);
	bool isInAnySlot(int weaponId) const;
	bool isInSlotWithoutGapBefore(int weaponId) const; // the weapon is in a slot, and no slot before it is empty

	const int slot;
	const SacredWeaponController::Slots slots; // as the player has set them; not saved yet
	List<int> *weapons = nullptr;
};
