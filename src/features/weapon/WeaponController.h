#pragma once
#include "features/weapon/WeaponStones.h"

struct WeaponRow;
struct WeaponStrengthenRow;

// The career's own weapon, part 1 of the equipment: how far it is forged and strengthened, and its stones. The other
// parts: EquipController.
class WeaponController {
public:
	void start();

	struct Info {
		int forge_step = 0, strengthen_step = 0;
		int power = 0;
	};
	struct Draw {
		int cur_place = 0; // 1 to 5
		std::map<int, int> tmp_bags; // goods ids of what was found, by cell
	};
	const Info &getWeaponInfo() const { return weapon; }
	const Draw &getDrawInfo() const { return draw; }
	// A stone is in one of the two.
	const WeaponStones &getStoneBags() const { return bag; }
	const WeaponStones &getLoadedStones() const { return loaded; }
	const DATA_WEAPON_STONE *get_stone_by_id(ObjId id) const; // null when the player has none
	const DATA_WEAPON_STONE *get_load_stone_by_cell(int slot) const;
	bool check_can_stone_load(ObjId id) const;
	bool check_can_stone_upgrade(ObjId id) const { return check_can_stone_load(id); }

	// Its rows; null where there is none, as after the last step.
	const WeaponRow *forged(int stepsOn = 0) const;
	const WeaponStrengthenRow *strengthened(int stepsOn = 0) const;
	bool check_if_weapon_can_strengthen() const; // with what the bag holds, whatever it costs

	void query_info();
	void query_stone_bag();
	void query_draw_info();
	void strengthen();
	void forge();
	void draw_stone(bool forGold = false);
	void batch_move_stones(); // all that was found into the stone bag
	void load_stone(ObjId id, int slot);
	void unload_stone(ObjId id);
	void set_stone_lock_state(ObjId id, bool locks);
	void upgrade_stone(ObjId id, const std::vector<ObjId> &swallowed);
	static bool canBeSwallowed(ObjId id); // the server is told only ids of 32 bits
	void exchange_stone(int goodsId);
	void pack_stone_bag();

private:
	void hearOfWeapon();
	void hearOfDraws();
	void hearOfStones();
	void onLoaded(const SCMD15044 &reply);
	void onUnloaded(const SCMD15045 &reply);
	void onUpgraded(const SCMD15047 &reply);
	void changed(int power);

	Info weapon;
	Draw draw;
	WeaponStones bag, loaded;
};
