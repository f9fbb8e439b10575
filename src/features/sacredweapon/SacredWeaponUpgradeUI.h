/*
 * Holds the id of one weapon and two remembered slots; stars, level and materials are looked up in
 * the controller when needed. The slots link this screen to the dialogs it opens: one marks where
 * the player last tapped, the other where a composed material should go.
 */
#pragma once
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "ui/Screen.h"

class Icon;

// Raises the stars and the level of one sacred weapon.
class SacredWeaponUpgradeUI : public Screen<SacredWeaponUpgradeUI> {
public:
	static constexpr const char *NAME = "SacredWeaponUpgradeUI";
	// A valid returned slot is treated like a fresh tap once the opening animation has finished.
	// With the default, the screen just opens.
	explicit SacredWeaponUpgradeUI(int weapon, SacredSlot returned = {}) : weapon(weapon), tappedSlot(returned) {}

	void initUI() override;
	void refresh() override;
	void finishAnimation() override;

	const SacredSlot &get_return_info() const { return tappedSlot; } // the material slot tapped last

private:
	void showAttributes(const DATA_SACRED_WEAPON &own);
	void showStarRequirement(const DATA_SACRED_WEAPON &own);
	void onBagChanged();
	void showMaterialSlots();
	void showMaterialSlot(Node &parent, const SacredSlot &slot, bool isFilled);
	void onSlotTapped(SacredSlot slot, MaterialState state);
	void openMaterialScreen(const SacredSlot &slot, bool viewOnly = false);
	void onComposed(bool isWantedMaterialDone);
	void askToAddStar();
	void askToRaiseLevel();
	void openSpiritSources();
	void onStarAdded(const DATA_SACRED_WEAPON &newState, const DATA_SACRED_WEAPON &oldState);
	void onLevelRaised(const DATA_SACRED_WEAPON &newState, const DATA_SACRED_WEAPON &oldState);

	const int weapon;
	SacredSlot tappedSlot;
	// Empty if no composition should lead on to a slot.
	SacredSlot slotToFill; // the slot whose material the player is composing
};
