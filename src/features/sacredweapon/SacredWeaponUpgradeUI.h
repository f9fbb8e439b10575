#pragma once
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "ui/Screen.h"

class Icon;

// Raises the stars and the level of one sacred weapon.
class SacredWeaponUpgradeUI : public Screen<SacredWeaponUpgradeUI> {
public:
	static constexpr const char *NAME = "SacredWeaponUpgradeUI";
	explicit SacredWeaponUpgradeUI(int weapon, SacredSlot returned = {}) : weapon(weapon), tapped(returned) {}

	void initUI() override;
	void refresh() override;
	void finishAnimation() override;

	const SacredSlot &get_return_info() const { return tapped; } // the material slot tapped last

private:
	void showWorth(const DATA_SACRED_WEAPON &own);
	void showStarNeed(const DATA_SACRED_WEAPON &own);
	void bagChanged();
	void showSlots();
	void showSlot(Node &place, int index, int material, bool filled);
	void tapSlot(SacredSlot slot, MaterialState state);
	void openEquip(const SacredSlot &slot, bool viewOnly = false);
	void composed(bool rootMade);
	void upStar();
	void upLevel();
	void showSources();
	void starRaised(const DATA_SACRED_WEAPON &now, const DATA_SACRED_WEAPON &before);
	void levelRaised(const DATA_SACRED_WEAPON &now, const DATA_SACRED_WEAPON &before);

	const int weapon;
	SacredSlot tapped, pending;
};
