#pragma once
#include "net/messages/pt_15.h"
#include <optional>

class ListItem;

// A place for a stone in the weapon.
struct WeaponSlot {
	std::optional<DATA_WEAPON_STONE> stone;
	int open_forge_step = 0; // it opens with this step of forging; 0: it is open
};

std::vector<WeaponSlot> weaponSlots(); // those open now, then those that the next step of forging adds
void renderWeaponSlot(ListItem &cell, const WeaponSlot &slot);
