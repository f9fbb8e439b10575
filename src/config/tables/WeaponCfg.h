#pragma once
#include "config/Table.h"
#include <array>

// The career weapon after a certain number of forging steps. `forge_need_goods` and `forge_need_coin` are the cost of
// the next step.
struct WeaponRow {
	int id = 0;
	std::string name = "0";
	int career = 0, forge_step = 0;
	int required_lv = 0;
	int inlay_num = 0; // number of cells for weapon stones
	std::vector<AttrValue> attr_list;
	std::vector<GoodsNum> forge_need_goods;
	int forge_need_coin = 0;
	std::string desc = "0";
};

struct WeaponStoneRow {
	int id = 0;
	int stone_id = 0; // goods id of the stone
	std::string name = "0";
	int lv = 0;
	int exp_limit = 0; // experience needed for the next level
	int swallowed_exp = 0; // experience that another stone gains when this stone is fed to it
	int ba_type = 0, ba_value = 0; // a BattleAttribute and its value
};

struct WeaponStoneSuitRow {
	int id = 0;
	std::string name = "0";
	std::vector<int> goods_list;
	std::array<std::vector<AttrValue>, 8> attr_list; // index: number of inserted stones of the suit, from 2 to 7
};

struct WeaponStoneExchangeRow {
	int id = 0; // goods id
	std::string name = "0";
	int spirit_num = 0; // price of the stone in fighting spirit
};

struct WeaponStoneDrawRow {
	int id = 0; // place where the player draws stones, from 1 to 5
	std::string place_name = "0";
	int coin = 0;
	int next_place_rate = 0, vip_next_place_rate = 0;
};

class WeaponCfg : public Table<WeaponRow> {
public:
	void load() override;
	const WeaponRow *get_weapon(int career, int forgeStep) const;
	const WeaponStoneRow *get_weapon_stone(int goodsId, int level) const;
	const WeaponStoneSuitRow *get_stone_suite(int id) const { return findRow(weapon_stone_suits, id); }
	const std::map<int, WeaponStoneExchangeRow> &get_all_exchange_conf() const { return weapon_stone_exchanges; }
	const WeaponStoneDrawRow *get_draw_stone_conf(int place) const { return findRow(weapon_stone_draws, place); }

private:
	std::map<int, WeaponStoneRow> weapon_stones;
	std::map<int, WeaponStoneSuitRow> weapon_stone_suits;
	std::map<int, WeaponStoneExchangeRow> weapon_stone_exchanges;
	std::map<int, WeaponStoneDrawRow> weapon_stone_draws;
};
