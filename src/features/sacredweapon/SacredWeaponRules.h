#pragma once
#include "engine/Geometry.h"
#include <optional>
#include <vector>

struct DATA_SACRED_WEAPON;
struct SacredWeaponRow;

// Checks what the player can do with sacred weapons, depending on the player's goods, level and coins.

enum MaterialState {
	MATERIAL_STATE_EQUIPED, // already in its slot
	MATERIAL_STATE_EQUIPABLE,
	MATERIAL_STATE_COMPOSABLE,
	MATERIAL_STATE_LACKOFMATERIAL,
	MATERIAL_STATE_NOTAVAILABLE // can't be composed, only found
};
MaterialState check_material_state(int goodsId, int num = 1);
Rgb getMaterialColor(MaterialState state);
inline bool isMaterialAvailable(MaterialState state)
{
	return state == MATERIAL_STATE_EQUIPABLE || state == MATERIAL_STATE_COMPOSABLE;
}

// Whether the bag has the goods for a star. Star 0 activates the weapon. `need` is empty if there is no such star.
struct StarCheck {
	bool ok = false;
	int have = 0;
	std::optional<int> need;
	explicit operator bool() const { return ok; }
};
StarCheck check_weapon_can_upstar(int weaponId, int star = 0);
// Whether the player has the goods for a star, and more coins than it costs.
bool canAffordStar(int weaponId, int star);
int getStarSpiritId(int weaponId); // goods id of the spirit that the weapon's stars require; 0 for none
bool check_weapon_can_upLv(int weaponId, int level); // whether all material slots are filled
bool check_weapon_can_equip(int weaponId); // whether the material for an empty slot is available
bool check_weapon_can_setting(); // whether a skill slot is free and the player has a weapon to fill it

bool isMaterialSlotFilled(const DATA_SACRED_WEAPON &weapon, int slot); // `slot` starts at 1
bool canActivateOrUpgrade(const SacredWeaponRow &weapon);

// The weapons that the player owns and those that he lacks, the highest quality first. With `activatableFirst`, the
// missing ones begin with those that he can activate.
struct SacredWeaponOrder {
	std::vector<const SacredWeaponRow *> owned, missing;
};
SacredWeaponOrder sortWeapons(bool activatableFirst = true);
