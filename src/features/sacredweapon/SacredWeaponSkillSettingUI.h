#pragma once
#include "features/sacredweapon/SacredWeaponController.h"
#include "ui/Screen.h"

// Sets which sacred weapons are used in a fight, and in which order. Changes are saved when the player closes the
// screen.
class SacredWeaponSkillSettingUI : public Screen<SacredWeaponSkillSettingUI> {
public:
	static constexpr const char *NAME = "SacredWeaponSkillSettingUI";

	void initUI() override;

private:
	void showSlots();
	void showSlotWeapon(Layout &banner, int slot, const DATA_SACRED_WEAPON &weapon);
	void openWeaponChoice(int slot);
	void setSlotWeapon(int slot, const DATA_SACRED_WEAPON &weapon);
	void saveOrAskAboutGaps();
	void saveAndClose(const std::vector<int> &weapons);

	SacredWeaponController::Slots slots; // as the player has set them; not saved yet
};
