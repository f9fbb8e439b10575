#pragma once
#include "config/Table.h"
#include <array>

// The properties that all items of one kind share.
struct GoodsRow {
	int id = 0;
	std::string goods_name;
	int icon = 0; // number of the icon; if 0, the goods id is used
	std::string intro;
	int type = 0; // a GoodType
	int subtype = 0; // for equipment: part of the body * 10 + career
	int level = 0; // hero level that is needed to wear equipment; for mount equipment the mount's training level
	int career = 0; // a Career, 0 for all careers
	int color = 0; // a GoodQuality
	int suit_id = 0; // suit that a weapon stone belongs to
	int max_overlap = 0; // largest number of items in one cell of the bag
	int sell_price = 0, can_sell = 0;
	std::vector<int> other_data; // for experience books: experience and coins; for wishing items: the price
	std::vector<RewardEntry> decompose_items;
	// Ids of barriers where the player can get the item; "0" and empty texts have no meaning.
	std::vector<std::string> from_barriers;
	// Other places where the player can get the item: arenashop, draw, multicopy, drawspec.
	std::vector<std::string> output;
	std::array<int, 17> attributes{}; // by BattleAttribute
};

struct EquipUpgradeRow {
	int id = 0;
	int target_equip_id = 0;
	std::vector<GoodsNum> need_goods;
	int need_coin = 0;
};

// All kinds of items in the game. Empty on a battle server.
class GoodsCfg : public Table<GoodsRow> {
public:
	GoodsCfg();
	~GoodsCfg() override;

	void load() override;

	int get_icon(int id) const;
	std::string get_goods_name(int id) const;
	std::map<int, int> get_goods_battle_attribute(int id) const; // values above 0, by BattleAttribute
	const EquipUpgradeRow *get_equip_upgrade_quality_cfg(int id) const { return findRow(upgrade_equip_quality, id); }

private:
	std::map<int, EquipUpgradeRow> upgrade_equip_quality;
};
