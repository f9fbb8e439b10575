#pragma once
#include "config/Table.h"
#include <array>

// The template of an item.
struct GoodsRow {
	int id = 0;
	std::string goods_name;
	int icon = 0; // 0: the goods id itself
	std::string intro;
	int type = 0; // GoodType
	int subtype = 0; // equipment: its part * 10 + career
	int level = 0; // role level that equipment needs; mount training level for mount gear
	int career = 0; // Career, 0 for all
	int color = 0; // GoodQuality
	int suit_id = 0; // suit that a weapon stone belongs to
	int max_overlap = 0; // stack limit
	int sell_price = 0, can_sell = 0;
	std::vector<int> other_data; // experience books: experience, coins; wishing tools: the price
	std::vector<RewardEntry> decompose_items;
	std::vector<std::string> from_barriers; // barrier ids; "0" and the empty text are none
	std::vector<std::string> output; // arenashop, draw, multicopy, drawspec
	std::array<int, 17> attributes{}; // by BattleAttribute
};

struct EquipUpgradeRow {
	int id = 0;
	int target_equip_id = 0;
	std::vector<GoodsNum> need_goods;
	int need_coin = 0;
};

// Every item of the game. Empty on the battle server.
class GoodsCfg : public Table<GoodsRow> {
public:
	GoodsCfg();
	~GoodsCfg() override;

	void load() override;

	int get_icon(int id) const;
	std::string get_goods_name(int id) const;
	std::map<int, int> get_goods_battle_attribute(int id) const; // the amounts above 0, by BattleAttribute
	const EquipUpgradeRow *get_equip_upgrade_quality_cfg(int id) const { return findRow(upgrade_equip_quality, id); }

private:
	std::map<int, EquipUpgradeRow> upgrade_equip_quality;
};
