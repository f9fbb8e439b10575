#pragma once
#include "net/PendingRequests.h"
#include "net/messages/pt_15.h"
#include <map>

struct SlotSkill;

// A place for material in one of the weapons, and what belongs there.
struct SacredSlot {
	int weapon_id = 0, index = 0, material_id = 0;
	explicit operator bool() const { return weapon_id > 0 && index > 0 && material_id > 0; }
};

// The player's sacred weapons as the server last told them. What can be done with them: SacredWeaponRules.h.
class SacredWeaponController {
public:
	using Weapons = std::map<int, DATA_SACRED_WEAPON>; // by their ids in the table
	using Slots = std::map<int, DATA_SACRED_WEAPON>; // of battle skills, from 1
	static constexpr int SKILL_SLOT_ENABLE_LEVELS[] = {8, 27, 36};

	void start();

	const Weapons &get_sacred_weapon_infos() const { return mSacredWeapons; }
	const DATA_SACRED_WEAPON *get_sacred_weapon_info(int id) const; // null when he lacks it
	const Slots &get_sacred_weapon_skills() const { return slots; }
	Slots get_skill_slot_setting() const; // as the player last wanted them, though it may still be on its way
	// Of those that he wears, the last slot first: a fight uses them from the end.
	std::vector<SlotSkill> get_sacred_weapon_skills_reverse_order() const;
	const DATA_BATTLE_ATTR &get_battle_attribute() const { return attributes; } // what all of them add
	bool reachedSuit(int suit) const;
	bool check_if_weapon_any_can_do() const; // wake, raise, or put into a free slot of skills
	struct Sums {
		int weapons = 0, stars = 0, levels = 0;
	};
	Sums get_sacred_weapon_suit_nums() const { return sums; }
	const SCMD15056 &get_onekey_compose_info() const { return oneKey; } // `ret` 1: it can be done

	void query_info();
	void up_star(int weapon); // also wakes it
	void up_level(int weapon);
	void equip_material(const SacredSlot &slot);
	void save_skill_slot_setting(const std::vector<int> &weapons); // in the order of the slots, without gaps
	void compose_material(int goodsId);
	void query_onekey_compose_info(int goodsId);
	void onekey_compose(int goodsId);

	// A player who leaves to find a material comes back to the slot that lacks it.
	void save_return_info();
	void erase_return_info() { returnTo = {}; } // he went elsewhere
	const SacredSlot &get_return_info() const { return returnTo; }
	void check_return_to_ui();

private:
	void hearOfGrowth();
	void hearOfFurnace();
	void store(const SCMD15050 &told);

	Weapons mSacredWeapons;
	Weapons before; // as they were when all of them came last: tells what a reply has changed
	Slots slots;
	PendingRequests<std::vector<int>> saving; // weapons for them
	std::map<int, int> suits; // their states
	DATA_BATTLE_ATTR attributes;
	Sums sums;
	SCMD15056 oneKey;
	SacredSlot returnTo;
	Subscription entry;
};
