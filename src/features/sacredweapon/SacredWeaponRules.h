#pragma once
#include "engine/Geometry.h"
#include <optional>
#include <vector>

struct DATA_SACRED_WEAPON;
struct SacredWeaponRow;

// What can be done with sacred weapons, with the bag, the level and the coins at hand.
enum MaterialState {
	MATERIAL_STATE_EQUIPED, // it is in its place already
	MATERIAL_STATE_EQUIPABLE,
	MATERIAL_STATE_COMPOSABLE,
	MATERIAL_STATE_LACKOFMATERIAL,
	MATERIAL_STATE_NOTAVAILABLE // it can't be made, only found
};
MaterialState check_material_state(int goodsId, int num = 1);
Rgb colorOf(MaterialState state);
inline bool canBeHad(MaterialState state)
{
	return state == MATERIAL_STATE_EQUIPABLE || state == MATERIAL_STATE_COMPOSABLE;
}

// Whether the bag has what a star takes; star 0 wakes the weapon. Without a need there is no such star.
struct StarCheck {
	bool ok = false;
	int have = 0;
	std::optional<int> need;
	explicit operator bool() const { return ok; }
};
StarCheck check_weapon_can_upstar(int weapon, int star = 0);
bool canPayStar(int weapon, int star); // there are coins for it, too
int starGoods(int weapon); // its spirit, of which each star takes some; 0 for none
bool check_weapon_can_upLv(int weapon, int level); // all its slots are filled
bool check_weapon_can_equip(int weapon); // an empty slot could be
bool check_weapon_can_setting(); // a slot of battle skills is free

bool isFilled(const DATA_SACRED_WEAPON &weapon, int slot); // from 1
bool hasToDo(const SacredWeaponRow &weapon); // he can wake it, or raise it if he has it

// The better ones first. Those that he has, and those that he lacks: of these the ones that he can wake first.
struct SacredWeaponOrder {
	std::vector<const SacredWeaponRow *> owned, missing;
};
SacredWeaponOrder inOrder(bool wakeableFirst = true);
