#pragma once
#include "net/PendingRequests.h"
#include "net/messages/pt_15.h"
#include <map>

struct SlotSkill;

// A material slot of a weapon, with the material that fits into it.
struct SacredSlot {
	int weapon_id = 0, index = 0, material_id = 0;
	explicit operator bool() const { return weapon_id > 0 && index > 0 && material_id > 0; }
};

// The player's sacred weapons, as last received from the server. SacredWeaponRules.h tells what can be done with them.
class SacredWeaponController {
public:
	using Weapons = std::map<int, DATA_SACRED_WEAPON>; // by their ids in the table
	using Slots = std::map<int, DATA_SACRED_WEAPON>; // weapons whose skills are used in fights, by slot, from 1
	static constexpr int SKILL_SLOT_ENABLE_LEVELS[] = {8, 27, 36};

	void start();

	const Weapons &get_sacred_weapon_infos() const { return mSacredWeapons; }
	const DATA_SACRED_WEAPON *get_sacred_weapon_info(int id) const; // null if the player lacks it
	const Slots &get_sacred_weapon_skills() const { return slots; }
	Slots get_skill_slot_setting() const; // the player's latest choice, even if the server hasn't confirmed it yet
	// The skills of the weapons in the slots. The last slot comes first, because a fight uses this list from its end.
	std::vector<SlotSkill> get_sacred_weapon_skills_reverse_order() const;
	const DATA_BATTLE_ATTR &get_battle_attribute() const { return attributes; } // the sum over all weapons
	bool isSuitBonusActive(int suitId) const;
	// True if a weapon can be activated or upgraded, or if a free skill slot can be filled.
	bool check_if_weapon_any_can_do() const;
	struct Sums {
		int weapons = 0, stars = 0, levels = 0;
	};
	Sums get_sacred_weapon_suit_nums() const { return sums; }
	// `ret` is 1 if one tap can also compose the missing ingredients.
	const SacredMaterialFullCost &get_onekey_compose_info() const { return oneKey; }

	void query_info();
	void up_star(int weaponId); // also activates an inactive weapon
	void up_level(int weaponId);
	void equip_material(const SacredSlot &slot);
	void save_skill_slot_setting(const std::vector<int> &weaponIds); // in the order of the slots, without gaps
	void compose_material(int goodsId);
	void query_onekey_compose_info(int goodsId);
	void onekey_compose(int goodsId);

	// A player who leaves to find a material comes back to the slot that lacks it.
	void save_return_info();
	void erase_return_info() { returnTo = {}; } // called when the player has gone elsewhere
	const SacredSlot &get_return_info() const { return returnTo; }
	void check_return_to_ui();

private:
	void subscribeToUpgrades();
	void subscribeToComposing();
	void storeWeapons(const SacredWeaponList &message);
	std::optional<DATA_SACRED_WEAPON> findStateBefore(const DATA_SACRED_WEAPON &upgradedWeapon) const;

	Weapons mSacredWeapons;
	Weapons previousWeapons; // the weapons before the last full update, to detect what a reply has changed
	Slots slots;
	PendingRequests<std::vector<int>> pendingSlots; // the weapons for the slots, until the server has confirmed them
	std::map<int, int> suits; // by id; not 0 if the player has the weapons, stars or levels that the suit requires
	DATA_BATTLE_ATTR attributes;
	Sums sums;
	SacredMaterialFullCost oneKey;
	SacredSlot returnTo;
	Subscription sceneSubscription;
};
