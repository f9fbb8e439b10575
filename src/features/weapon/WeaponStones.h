#pragma once
#include "config/Notations.h"
#include "core/Enums.h"
#include "net/messages/pt_15.h"
#include <map>

struct WeaponStoneRow;
struct WeaponStoneSuitRow;

// How weapon stones gain experience by swallowing each other, and which bonuses the stones of a suit give together.

using WeaponStones = std::map<ObjId, DATA_WEAPON_STONE>; // by the stones' own ids, not their goods ids

constexpr int FEED_STONE = 90; // subtype of stones whose only use is to be swallowed

const WeaponStoneRow *getStoneLevelRow(const DATA_WEAPON_STONE &stone); // null if the table lacks this level
int get_stone_swallowed_add_exp(const DATA_WEAPON_STONE &stone); // the experience for the stone that swallows this one
bool is_stone_reach_limit(const DATA_WEAPON_STONE &stone);
DATA_WEAPON_STONE add_stone_exp(DATA_WEAPON_STONE stone, int exp); // Experience beyond the top level is lost.
bool isStoneOnlyForSwallowing(int goodsId);

struct SuitMember {
	std::string name;
	bool loaded;
};
struct SuitBonus {
	int suit_num; // the number of stones that this bonus requires
	AttrValue gain;
	bool loaded;
};
const WeaponStoneSuitRow *get_suit_conf(int goodsId); // null for a stone without a suit
std::vector<SuitMember> generate_suit_name_list_view_data(const WeaponStoneSuitRow &suit, const WeaponStones &loaded);
std::vector<SuitBonus> generate_suit_attr_list_view_data(const WeaponStoneSuitRow &suit, const WeaponStones &loaded);
// The bonuses of all loaded stones and their suits, added up by attribute.
std::map<int, int> sumStoneBonuses(const WeaponStones &loaded);
