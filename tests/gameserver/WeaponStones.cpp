/*
 * Answers the requests about weapon stones and moves them between three containers of the player's
 * Armory. A search puts goods ids into `foundStones`, collecting turns these into stones in
 * `stonesInBag`, and inserting moves a stone to `insertedStones`. The last two are keyed by stone
 * id, and `cell` tells the position in the bag or the weapon. Inserting, removing and feeding
 * finish with updateWeaponAttributes(), which returns the power for the reply. Refusals are
 * decided before stones or money change hands.
 */
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/Enums.h"
#include "gameserver/Armory.h"
#include "gameserver/Progress.h"

// Weapon stones. Players find them at five places or buy them for fighting spirit, put them into the weapon, or feed
// them to other stones.
namespace {
// Each enum has the refusals for one request, so the same number means different things in
// different replies. 0 is success.
enum Draw { NO_COINS = 1, FULL = 2, NO_GOLD = 3 };
enum Move { NOTHING_FOUND = 1, NO_ROOM = 2 };
enum Load { SLOT_CLOSED = 1, NO_STONE = 2, ONLY_FEED = 3 };
enum Unload { BAG_FULL = 1, NOT_LOADED = 2 };
enum Feed { TOP_LEVEL = 2, LOCKED = 3, GONE = 4 };
enum Exchange { NO_SPIRIT = 1, NO_CELL = 2, NOT_SOLD = 4 };
constexpr int PLACES = 5, GOLD_DRAW = 2, GOLD_PRICE = 50, VIP_WITH_GOLD = 3, FEED_STONE = 90;

constexpr int FEED = 86019001;
// The chances to find each stone at the five places, in percent. Otherwise the player only finds fighting spirit.
constexpr struct {
	// The chances of a place may add up to at most 100, or the last rows would lose some of
	// theirs. The first place has 50 + 8 + 8 = 66, which leaves 34 percent for fighting spirit.
	int stone, chance[PLACES];
} FINDS[] = {
	{FEED, {50, 45, 40, 30, 20}},  {86010101, {8, 14, 15, 14, 12}}, {86010102, {8, 14, 15, 14, 12}},
	{86010103, {0, 4, 9, 13, 16}}, {86010104, {0, 4, 9, 13, 16}},	{86010201, {0, 0, 1, 4, 10}},
	{86010202, {0, 0, 1, 4, 10}},
};

int drawStone(Armory &armory, int place)
{
	// The chances are subtracted one after the other until the number gets negative. At place 1, a
	// 55 becomes 5 after the first row and -3 after the second, which finds 86010101. A 66 ends at
	// exactly 0 and finds nothing.
	int luck = armory.random() % 100;
	for(auto &[stone, chance] : FINDS)
		if((luck -= chance[place - 1]) < 0)
			return stone;
	return 0;
}

// Searches for a stone. Players who pay with coins search at their current place, and then move to the next one by
// chance, or back to the first. Players who pay with gold search at the last place, and their current place stays.
WeaponStoneDrawn searchForStone(Player &player, int type)
{
	auto &armory = player.data<Armory>();
	const bool forGold = type == GOLD_DRAW;
	const auto *place = table<WeaponCfg>().get_draw_stone_conf(armory.searchPlace);
	int cell = 1;
	// The free cell is looked up before paying, so a search with full cells costs nothing.
	while(armory.foundStones.contains(cell))
		cell++;
	if(cell > Armory::FOUND_CELLS)
		return {FULL};
	// The VIP level is tested before pay(), so players below it aren't charged. They get NO_GOLD
	// as well.
	if(forGold ? player.role.ga.vip < VIP_WITH_GOLD || !pay(player, RewardType::eGold, GOLD_PRICE)
			   : !pay(player, RewardType::eCoin, place->coin))
		return {uint8_t(forGold ? NO_GOLD : NO_COINS)};
	const int searchedPlace = forGold ? PLACES : armory.searchPlace;
	WeaponStoneDrawn reply{.goods_id = drawStone(armory, searchedPlace)};
	// Without a stone the player gets 10 spirit per place number, such as 30 at the third place.
	if(reply.goods_id)
		armory.foundStones[reply.cell = cell] = reply.goods_id;
	else
		giveRewards(player, {{RewardType::eFightingSpirit, reply.fighting_spirit = 10 * searchedPlace}});
	if(!forGold) {
		const int rate = player.role.ga.vip ? place->vip_next_place_rate : place->next_place_rate;
		// A successful roll at place 2 leads to 3, a failed one to 1. The last place always leads
		// back to 1, without a roll.
		armory.searchPlace = armory.searchPlace < PLACES && armory.rollPercent(rate) ? armory.searchPlace + 1 : 1;
	}
	reply.new_place = armory.searchPlace;
	return reply;
}

DrawnWeaponStonesCollected moveFoundToBag(Player &player)
{
	auto &armory = player.data<Armory>();
	if(armory.foundStones.empty())
		return {NOTHING_FOUND};
	// Either all found stones fit into the bag or none is moved.
	if(armory.stonesInBag.size() + armory.foundStones.size() > Armory::BAG_CELLS)
		return {NO_ROOM};
	DrawnWeaponStonesCollected reply;
	for(auto &[cell, goods] : std::exchange(armory.foundStones, {}))
		reply.new_stone_infos.push_back(*addStoneToBag(player, goods));
	return reply;
}

WeaponStoneInserted insertStone(Player &player, const InsertWeaponStone &asked)
{
	auto &armory = player.data<Armory>();
	const auto it = armory.stonesInBag.find(asked.stone_id);
	const WeaponRow *weapon = table<WeaponCfg>().get_weapon(player.role.ga.career, armory.forgeLevel);
	// Slots count from 1, and their number depends on the career and the forge level.
	if(!weapon || asked.cell < 1 || asked.cell > weapon->inlay_num)
		return {SLOT_CLOSED};
	if(it == armory.stonesInBag.end())
		return {NO_STONE};
	if(table<GoodsCfg>().get(it->second.goods_id)->subtype == FEED_STONE)
		return {ONLY_FEED};
	WeaponStoneInserted reply{0, asked.stone_id, asked.cell};
	const int16_t oldCell = it->second.cell;
	const auto replaced = std::find_if(armory.insertedStones.begin(), armory.insertedStones.end(),
									   [&](auto &entry) { return entry.second.cell == asked.cell; });
	// The replaced stone gets the bag cell that the new one leaves, so swapping works even with a
	// full bag.
	if(replaced != armory.insertedStones.end()) {
		reply.exchange_stone_id = replaced->first;
		replaced->second.cell = oldCell;
		// Moving the map node keeps the id and the stone without copying, and `it` stays valid for
		// the lines below.
		armory.stonesInBag.insert(armory.insertedStones.extract(replaced));
	}
	it->second.cell = asked.cell;
	armory.insertedStones.insert(armory.stonesInBag.extract(it));
	reply.power = updateWeaponAttributes(player);
	return reply;
}

WeaponStoneRemoved removeStone(Player &player, ObjId id)
{
	auto &armory = player.data<Armory>();
	const auto it = armory.insertedStones.find(id);
	// 0 means that the bag has no free cell.
	const int cell = armory.findFreeCell();
	if(it == armory.insertedStones.end())
		return {NOT_LOADED};
	if(!cell)
		return {BAG_FULL};
	it->second.cell = cell;
	armory.stonesInBag.insert(armory.insertedStones.extract(it));
	return {0, id, int16_t(cell), updateWeaponAttributes(player)};
}

void addStoneExperience(DATA_WEAPON_STONE &stone, int exp)
{
	auto &levels = table<WeaponCfg>();
	stone.exp += exp;
	// Each pass pays the limit of the present level. With limits of 100 and 200, a new stone that
	// gets 350 reaches level 3 and keeps 50.
	while(levels.get_weapon_stone(stone.goods_id, stone.lv + 1)) {
		const int limit = levels.get_weapon_stone(stone.goods_id, stone.lv)->exp_limit;
		if(stone.exp < limit)
			return;
		stone.exp -= limit;
		stone.lv++;
	}
	// Only reached at the top level, where experience left over is dropped.
	stone.exp = 0;
}

int experienceWhenFed(const DATA_WEAPON_STONE &stone)
{
	int exp = stone.exp;
	// A stone is worth its current experience, the limits of the levels it has passed, and
	// `swallowed_exp` of its present level. At level 3 these are the limits of levels 1 and 2,
	// plus `swallowed_exp` of level 3.
	for(int lv = 1; lv <= stone.lv; lv++)
		if(const auto *row = table<WeaponCfg>().get_weapon_stone(stone.goods_id, lv))
			exp += lv == stone.lv ? row->swallowed_exp : row->exp_limit;
	return exp;
}

WeaponStoneFed feedStone(Player &player, const FeedWeaponStone &asked)
{
	auto &armory = player.data<Armory>();
	DATA_WEAPON_STONE *stone = armory.findStone(asked.stone_id);
	if(!stone)
		return {GONE};
	if(!asked.swallowed_list.empty() && !table<WeaponCfg>().get_weapon_stone(stone->goods_id, stone->lv + 1))
		return {TOP_LEVEL};
	// All stones are checked before the first is eaten, so a refusal leaves the bag unchanged.
	// Only stones in the bag can be eaten, and a stone can't eat itself.
	for(ObjId id : asked.swallowed_list) {
		const auto it = armory.stonesInBag.find(id);
		if(it == armory.stonesInBag.end() || id == asked.stone_id)
			return {GONE};
		if(it->second.is_locked)
			return {LOCKED};
	}
	int exp = 0;
	// If an id is listed twice, the second extract() finds nothing, so the stone counts once.
	for(ObjId id : asked.swallowed_list)
		if(const auto eaten = armory.stonesInBag.extract(id))
			exp += experienceWhenFed(eaten.mapped());
	if(exp)
		addStoneExperience(*stone, exp);
	const int power = updateWeaponAttributes(player);
	return {0, *stone, asked.swallowed_list, power};
}

WeaponStoneBought buyStone(Player &player, ObjId goods)
{
	const auto &sold = table<WeaponCfg>().get_all_exchange_conf();
	// The request carries a goods id here, not the id of a stone.
	const auto it = sold.find(goods.lower32Bits());
	if(it == sold.end())
		return {NOT_SOLD};
	if(!player.data<Armory>().findFreeCell())
		return {NO_CELL};
	// Paying comes last, so a refused purchase costs nothing.
	if(!pay(player, RewardType::eFightingSpirit, it->second.spirit_num))
		return {NO_SPIRIT};
	return {0, *addStoneToBag(player, it->first)};
}

std::vector<DATA_WEAPON_STONE> stonesInBag(Player &player)
{
	std::vector<DATA_WEAPON_STONE> stones;
	for(auto &[id, stone] : player.data<Armory>().stonesInBag)
		stones.push_back(stone);
	return stones;
}

// Sorts the bag, the best stones first, and closes gaps.
WeaponStoneBagSorted sortBag(Player &player)
{
	// Sorting pointers leaves the map alone, as its order is fixed by the ids.
	std::vector<DATA_WEAPON_STONE *> stones;
	for(auto &[id, stone] : player.data<Armory>().stonesInBag)
		stones.push_back(&stone);
	std::stable_sort(stones.begin(), stones.end(), [](auto *a, auto *b) {
		const auto rank = [](auto *stone) {
			// The negative values put high colors and levels first, while goods ids ascend.
			return std::tuple(-table<GoodsCfg>().get(stone->goods_id)->color, stone->goods_id, -stone->lv);
		};
		return rank(a) < rank(b);
	});
	for(size_t i = 0; i < stones.size(); i++)
		stones[i]->cell = i + 1;
	// The list is still in the order of the ids. The new order is only in the cells.
	return {stonesInBag(player)};
}

const Feature weaponStones([](GameServer &server) {
	server.answer<RequestWeaponStoneBag>(
		[](Player &player, const RequestWeaponStoneBag &) { return WeaponStoneBag{stonesInBag(player)}; });
	server.answer<RequestDrawnWeaponStones>([](Player &player, const RequestDrawnWeaponStones &) {
		auto &armory = player.data<Armory>();
		DrawnWeaponStones reply{uint8_t(armory.searchPlace)};
		for(auto &[cell, goods] : armory.foundStones)
			reply.tmp_bags.push_back({int16_t(cell), goods});
		return reply;
	});
	server.answer<DrawWeaponStone>(
		[](Player &player, const DrawWeaponStone &asked) { return searchForStone(player, asked.type); });
	server.answer<CollectDrawnWeaponStones>(
		[](Player &player, const CollectDrawnWeaponStones &) { return moveFoundToBag(player); });
	server.answer<InsertWeaponStone>(insertStone);
	server.answer<RemoveWeaponStone>(
		[](Player &player, const RemoveWeaponStone &asked) { return removeStone(player, asked.stone_id); });
	server.answer<SetWeaponStoneLock>([](Player &player, const SetWeaponStoneLock &asked) {
		auto &bag = player.data<Armory>().stonesInBag;
		const auto it = bag.find(asked.stone_id);
		// Only stones in the bag can be locked. The lock keeps feedStone() from using them up, and
		// the result is 1 if the stone isn't there.
		if(it != bag.end())
			it->second.is_locked = asked.is_locked;
		return WeaponStoneLockSet{uint8_t(it == bag.end()), asked.stone_id, asked.is_locked};
	});
	server.answer<FeedWeaponStone>(feedStone);
	server.answer<BuyWeaponStone>(
		[](Player &player, const BuyWeaponStone &asked) { return buyStone(player, asked.stone_id); });
	server.answer<SortWeaponStoneBag>([](Player &player, const SortWeaponStoneBag &) { return sortBag(player); });
});
}
