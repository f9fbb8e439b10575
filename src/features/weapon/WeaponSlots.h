#pragma once
#include "net/messages/pt_15.h"
#include <optional>

class ListItem;

// A place for a stone in the weapon.
struct WeaponSlot {
	std::optional<DATA_WEAPON_STONE> stone;
	int open_forge_step = 0; // the forging step that opens this slot; 0 if it is open
	bool isLocked() const { return open_forge_step != 0; }
};

std::vector<WeaponSlot> listWeaponSlots(); // the open slots, then those that the next forging step adds
void renderWeaponSlot(ListItem &cell, const WeaponSlot &slot);
