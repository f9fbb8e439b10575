#pragma once
#include "features/weapon/StoneStorage.h"

struct WeaponRow;
struct WeaponStrengthenRow;

// The weapon of the hero's career, which is part 1 of the equipment: forging, strengthening and its stones.
// EquipController handles the other parts.
class WeaponController {
public:
	void start();

	struct Info {
		int forge_step = 0, strengthen_step = 0;
		int power = 0;
	};
	struct Draw {
		int cur_place = 0; // where the next stone is drawn, 1 to 5; each place has its own price
		std::map<int, int> tmp_bags; // goods ids of the stones found, by cell
	};
	const Info &getWeaponInfo() const { return weapon; }
	const Draw &getDrawInfo() const { return draw; }
	// A stone is either in the bag or in the weapon.
	const WeaponStones &getStoneBags() const { return stones.getBag(); }
	const WeaponStones &getLoadedStones() const { return stones.getLoaded(); }
	const DATA_WEAPON_STONE *get_stone_by_id(ObjId id) const { return stones.find(id); }
	const DATA_WEAPON_STONE *get_load_stone_by_cell(int slot) const { return stones.findInSlot(slot); }
	bool check_can_stone_load(ObjId id) const;
	bool check_can_stone_upgrade(ObjId id) const { return check_can_stone_load(id); }

	// The weapon's table rows for the current step, or `stepsAhead` steps further. Null after the last step.
	const WeaponRow *getForgeRow(int stepsAhead = 0) const;
	const WeaponStrengthenRow *getStrengthenRow(int stepsAhead = 0) const;
	bool check_if_weapon_can_strengthen() const; // checks the material in the bag, but not the price in coins

	void query_info();
	void query_stone_bag();
	void query_draw_info();
	void strengthen();
	void forge();
	void draw_stone(bool forGold = false);
	void batch_move_stones(); // moves all stones found into the stone bag
	void load_stone(ObjId id, int slot);
	void unload_stone(ObjId id);
	void set_stone_lock_state(ObjId id, bool isLocked);
	void upgrade_stone(ObjId id, const std::vector<ObjId> &swallowedIds);
	// Whether the id is short enough for the message that upgrades a stone, which has room for 32 bits.
	static bool fitsUpgradeMessage(ObjId stoneId);
	void exchange_stone(int goodsId);
	void pack_stone_bag();

private:
	void subscribeToWeaponUpgrades();
	void subscribeToStoneDraws();
	void subscribeToStoneBag();
	void subscribeToStoneChanges();
	void onStrengthened(const EquipmentStrengthened &reply);
	void onStoneUpgraded(const WeaponStoneFed &reply);
	void onStonesChanged(int newPower);

	Info weapon;
	Draw draw;
	StoneStorage stones;
};
