/*
 * Works out from the config tables what weapon stones are worth: the experience they give and
 * take, and the bonuses of a loaded set. The functions keep no state, and a stone that gains
 * experience is returned as a changed copy. A level exists if the table has a row for it, so a
 * missing next row marks the top level. sumStoneBonuses joins the level rows of the stones with
 * the reached bonuses of their suits.
 */
#include "features/weapon/WeaponStones.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include <set>

namespace {
const WeaponStoneRow *getLevelRow(int stone, int level)
{
	return the<WeaponCfg>().get_weapon_stone(stone, level);
}

// The number of loaded stones that belong to the suit. A stone that `goods_list` contains twice counts twice.
int countSuitStones(const WeaponStoneSuitRow &suit, const WeaponStones &loaded)
{
	int count = 0;
	for(auto &[id, stone] : loaded)
		count += std::count(suit.goods_list.begin(), suit.goods_list.end(), stone.goods_id);
	return count;
}
}

const WeaponStoneRow *getStoneLevelRow(const DATA_WEAPON_STONE &stone)
{
	return getLevelRow(stone.goods_id, stone.lv);
}

int get_stone_swallowed_add_exp(const DATA_WEAPON_STONE &stone)
{
	// Counts the experience already spent on lower levels too. A level 3 stone with exp 20, limits
	// 100 and 200 below it and swallowed_exp 50 gives 20 + 100 + 200 + 50 = 370.
	int exp = stone.exp;
	for(int level = 1; level < stone.lv; level++)
		if(const WeaponStoneRow *row = getLevelRow(stone.goods_id, level))
			exp += row->exp_limit;

	const WeaponStoneRow *currentRow = getStoneLevelRow(stone);
	return exp + (currentRow ? currentRow->swallowed_exp : 0);
}

bool is_stone_reach_limit(const DATA_WEAPON_STONE &stone)
{
	return !getLevelRow(stone.goods_id, stone.lv + 1);
}

DATA_WEAPON_STONE add_stone_exp(DATA_WEAPON_STONE stone, int exp)
{
	// With limits 100 and 200, a level 1 stone at 80 that gains 50 reaches level 2 with 30. A
	// level without a row costs nothing, and the whole amount moves on to the next.
	while(exp > 0 && !is_stone_reach_limit(stone)) {
		const WeaponStoneRow *row = getStoneLevelRow(stone);
		const int requiredExp = row ? row->exp_limit : 0;
		const int totalExp = stone.exp + exp;
		if(row && totalExp < requiredExp) {
			stone.exp = totalExp;
			return stone;
		}

		exp = totalExp - requiredExp;
		stone.lv++;
		stone.exp = 0;
	}
	return stone;
}

bool isStoneOnlyForSwallowing(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	return goods && goods->subtype == FEED_STONE;
}

const WeaponStoneSuitRow *get_suit_conf(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	return goods ? the<WeaponCfg>().get_stone_suite(goods->suit_id) : nullptr;
}

std::vector<SuitMember> generate_suit_name_list_view_data(const WeaponStoneSuitRow &suit, const WeaponStones &loaded)
{
	std::vector<SuitMember> members;
	for(int goodsId : suit.goods_list) {
		const bool isLoaded =
			std::any_of(loaded.begin(), loaded.end(), [&](auto &it) { return it.second.goods_id == goodsId; });
		members.push_back({the<GoodsCfg>().get_goods_name(goodsId), isLoaded});
	}
	return members;
}

std::vector<SuitBonus> generate_suit_attr_list_view_data(const WeaponStoneSuitRow &suit, const WeaponStones &loaded)
{
	const int loadedCount = countSuitStones(suit, loaded);
	std::vector<SuitBonus> bonuses;
	// The index in `attr_list` is the number of stones needed, and an empty entry means no bonus
	// at that number.
	for(int neededCount = 0; neededCount < int(suit.attr_list.size()); neededCount++)
		if(!suit.attr_list[neededCount].empty())
			bonuses.push_back({neededCount, suit.attr_list[neededCount][0], neededCount <= loadedCount});
	return bonuses;
}

std::map<int, int> sumStoneBonuses(const WeaponStones &loaded)
{
	std::map<int, int> total;
	// A set, so that a suit with several loaded stones is added once.
	std::set<const WeaponStoneSuitRow *> suits;
	for(auto &[id, stone] : loaded) {
		if(const WeaponStoneRow *row = getStoneLevelRow(stone))
			total[row->ba_type] += row->ba_value;
		if(const WeaponStoneSuitRow *suit = get_suit_conf(stone.goods_id))
			suits.insert(suit);
	}

	// Reached bonuses add up: with 4 loaded stones, those for 2 and for 4 both count.
	for(auto *suit : suits)
		for(auto &bonus : generate_suit_attr_list_view_data(*suit, loaded))
			if(bonus.loaded)
				total[bonus.gain.type] += bonus.gain.value;
	return total;
}
