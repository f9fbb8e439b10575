#pragma once
#include "features/weapon/WeaponSlots.h"
#include "ui/CombatPower.h"
#include "ui/widgets/List.h"

class DialogUI;

// The part of the weapon screen that shows the stones in the weapon's slots, and what they add together.
class LoadedStonesPanel {
public:
	explicit LoadedStonesPanel(const DialogUI &screen);
	void refreshLoadStone();

private:
	void openStoneScreenSoon(int slot);

	const DialogUI &screen;
	List<WeaponSlot> &slots;
	List<AttrValue> &bonuses;
};
