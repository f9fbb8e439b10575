#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/Enums.h"
#include "gameserver/Armory.h"
#include "gameserver/Progress.h"

// Weapon stones. Players find them at five places or buy them for fighting spirit, put them into the weapon, or feed
// them to other stones.
namespace {
// ---------------------------------------------------------------- searching

constexpr int PLACES = 5; // places where players search for stones, from 1
constexpr int PAY_WITH_GOLD = 2; // a DrawWeaponStone::type
constexpr int GOLD_PRICE = 50, MIN_VIP_FOR_GOLD = 3;
constexpr int SPIRIT_PER_PLACE = 10; // fighting spirit for a search without a stone, multiplied by the place

// The chances to find each stone at the five places, in percent. Otherwise the player only finds fighting spirit.
constexpr struct {
	int stone, chances[PLACES];
} FINDS[] = {
	{86019001, {50, 45, 40, 30, 20}}, // star sand, which can only be fed to other stones
	{86010101, {8, 14, 15, 14, 12}}, // dragon
	{86010102, {8, 14, 15, 14, 12}}, // tiger
	{86010103, {0, 4, 9, 13, 16}}, // phoenix
	{86010104, {0, 4, 9, 13, 16}}, // tortoise
	{86010201, {0, 0, 1, 4, 10}}, // sun
	{86010202, {0, 0, 1, 4, 10}}, // moon
};

// Returns the goods id of the stone, or 0 if there is none.
int findRandomStone(Armory &armory, int place)
{
	int roll = armory.random() % 100;
	for(auto &[stone, chances] : FINDS) {
		const int chance = chances[place - 1];
		if(roll < chance)
			return stone;
		roll -= chance;
	}
	return 0;
}

// Moves to the next place by chance, or back to the first.
void changeSearchPlace(Player &player)
{
	auto &armory = player.data<Armory>();
	const auto *place = table<WeaponCfg>().get_draw_stone_conf(armory.searchPlace);
	const int chance = player.role.ga.vip ? place->vip_next_place_rate : place->next_place_rate;
	const bool advances = armory.searchPlace < PLACES && armory.rollPercent(chance);
	armory.searchPlace = advances ? armory.searchPlace + 1 : 1;
}

// Players who pay with coins search at their current place, which changes afterwards. Players who pay with gold search
// at the last place, and their current place stays.
WeaponStoneDrawn searchForStone(Player &player, int paymentType)
{
	enum Refusal : uint8_t { NO_COINS = 1, NO_FREE_CELL = 2, NO_GOLD = 3 };

	auto &armory = player.data<Armory>();
	int cell = 1;
	while(armory.foundStones.contains(cell))
		cell++;
	if(cell > Armory::FOUND_CELLS)
		return {NO_FREE_CELL};

	const bool paysWithGold = paymentType == PAY_WITH_GOLD;
	if(paysWithGold) {
		if(player.role.ga.vip < MIN_VIP_FOR_GOLD || !pay(player, RewardType::eGold, GOLD_PRICE))
			return {NO_GOLD};
	} else if(!pay(player, RewardType::eCoin, table<WeaponCfg>().get_draw_stone_conf(armory.searchPlace)->coin))
		return {NO_COINS};

	const int searchedPlace = paysWithGold ? PLACES : armory.searchPlace;
	WeaponStoneDrawn reply{.goods_id = findRandomStone(armory, searchedPlace)};
	if(reply.goods_id) {
		armory.foundStones[cell] = reply.goods_id;
		reply.cell = cell;
	} else {
		reply.fighting_spirit = SPIRIT_PER_PLACE * searchedPlace;
		giveRewards(player, {{RewardType::eFightingSpirit, reply.fighting_spirit}});
	}

	if(!paysWithGold)
		changeSearchPlace(player);
	reply.new_place = armory.searchPlace;
	return reply;
}

DrawnWeaponStones makeFoundStoneList(Player &player)
{
	const auto &armory = player.data<Armory>();
	DrawnWeaponStones reply{uint8_t(armory.searchPlace)};
	for(auto &[cell, goodsId] : armory.foundStones)
		reply.tmp_bags.push_back({int16_t(cell), goodsId});
	return reply;
}

DrawnWeaponStonesCollected moveFoundStonesToBag(Player &player)
{
	enum Refusal : uint8_t { NOTHING_FOUND = 1, BAG_FULL = 2 };

	auto &armory = player.data<Armory>();
	if(armory.foundStones.empty())
		return {NOTHING_FOUND};
	if(armory.stonesInBag.size() + armory.foundStones.size() > Armory::BAG_CELLS)
		return {BAG_FULL};

	DrawnWeaponStonesCollected reply;
	for(auto &[cell, goodsId] : armory.foundStones)
		reply.new_stone_infos.push_back(*addStoneToBag(player, goodsId));
	armory.foundStones.clear();
	return reply;
}

// ---------------------------------------------------------------- stones in the weapon

// A stone that was in this slot before goes into the bag, into the cell of the new one.
WeaponStoneInserted insertStone(Player &player, const InsertWeaponStone &request)
{
	enum Refusal : uint8_t { SLOT_CLOSED = 1, NOT_IN_BAG = 2, ONLY_FOR_FEEDING = 3 };
	constexpr int FEEDING_SUBTYPE = 90;

	auto &armory = player.data<Armory>();
	const WeaponRow *weapon = table<WeaponCfg>().get_weapon(player.role.ga.career, armory.forgeLevel);
	if(!weapon || request.cell < 1 || request.cell > weapon->inlay_num)
		return {SLOT_CLOSED};
	const auto newStone = armory.stonesInBag.find(request.stone_id);
	if(newStone == armory.stonesInBag.end())
		return {NOT_IN_BAG};
	if(table<GoodsCfg>().get(newStone->second.goods_id)->subtype == FEEDING_SUBTYPE)
		return {ONLY_FOR_FEEDING};

	WeaponStoneInserted reply{0, request.stone_id, request.cell};
	const auto replacedStone = std::find_if(armory.insertedStones.begin(), armory.insertedStones.end(),
											[&](auto &entry) { return entry.second.cell == request.cell; });
	if(replacedStone != armory.insertedStones.end()) {
		reply.exchange_stone_id = replacedStone->first;
		replacedStone->second.cell = newStone->second.cell;
		armory.stonesInBag.insert(armory.insertedStones.extract(replacedStone));
	}
	newStone->second.cell = request.cell;
	armory.insertedStones.insert(armory.stonesInBag.extract(newStone));
	reply.power = updateWeaponAttributes(player);
	return reply;
}

WeaponStoneRemoved removeStone(Player &player, ObjId stoneId)
{
	enum Refusal : uint8_t { BAG_FULL = 1, NOT_INSERTED = 2 };

	auto &armory = player.data<Armory>();
	const auto stone = armory.insertedStones.find(stoneId);
	if(stone == armory.insertedStones.end())
		return {NOT_INSERTED};
	const int cell = armory.findFreeCell();
	if(!cell)
		return {BAG_FULL};

	stone->second.cell = cell;
	armory.stonesInBag.insert(armory.insertedStones.extract(stone));
	return {0, stoneId, int16_t(cell), updateWeaponAttributes(player)};
}

// ---------------------------------------------------------------- feeding

// Experience beyond the highest level is lost.
void addStoneExperience(DATA_WEAPON_STONE &stone, int exp)
{
	auto &levels = table<WeaponCfg>();
	stone.exp += exp;
	while(levels.get_weapon_stone(stone.goods_id, stone.lv + 1)) {
		const int limit = levels.get_weapon_stone(stone.goods_id, stone.lv)->exp_limit;
		if(stone.exp < limit)
			return;
		stone.exp -= limit;
		stone.lv++;
	}
	stone.exp = 0;
}

int experienceWhenFed(const DATA_WEAPON_STONE &stone)
{
	int exp = stone.exp;
	for(int level = 1; level <= stone.lv; level++)
		if(const auto *row = table<WeaponCfg>().get_weapon_stone(stone.goods_id, level))
			exp += level == stone.lv ? row->swallowed_exp : row->exp_limit;
	return exp;
}

WeaponStoneFed feedStone(Player &player, const FeedWeaponStone &request)
{
	enum Refusal : uint8_t { HIGHEST_LEVEL = 2, STONE_LOCKED = 3, NO_STONE = 4 };

	auto &armory = player.data<Armory>();
	DATA_WEAPON_STONE *stone = armory.findStone(request.stone_id);
	if(!stone)
		return {NO_STONE};
	const bool hasNextLevel = table<WeaponCfg>().get_weapon_stone(stone->goods_id, stone->lv + 1) != nullptr;
	if(!request.swallowed_list.empty() && !hasNextLevel)
		return {HIGHEST_LEVEL};
	for(const ObjId id : request.swallowed_list) {
		const auto food = armory.stonesInBag.find(id);
		if(food == armory.stonesInBag.end() || id == request.stone_id)
			return {NO_STONE};
		if(food->second.is_locked)
			return {STONE_LOCKED};
	}

	int exp = 0;
	for(const ObjId id : request.swallowed_list) {
		const auto food = armory.stonesInBag.extract(id);
		if(!food.empty()) // empty if the request contains the same stone twice
			exp += experienceWhenFed(food.mapped());
	}
	if(exp)
		addStoneExperience(*stone, exp);
	const int power = updateWeaponAttributes(player);
	return {0, *stone, request.swallowed_list, power};
}

// ---------------------------------------------------------------- the stone bag

WeaponStoneBought buyStone(Player &player, int goodsId)
{
	enum Refusal : uint8_t { NO_FIGHTING_SPIRIT = 1, BAG_FULL = 2, NOT_FOR_SALE = 4 };

	const auto &offers = table<WeaponCfg>().get_all_exchange_conf();
	const auto offer = offers.find(goodsId);
	if(offer == offers.end())
		return {NOT_FOR_SALE};
	if(!player.data<Armory>().findFreeCell())
		return {BAG_FULL};
	if(!pay(player, RewardType::eFightingSpirit, offer->second.spirit_num))
		return {NO_FIGHTING_SPIRIT};
	return {0, *addStoneToBag(player, goodsId)};
}

WeaponStoneLockSet setStoneLock(Player &player, const SetWeaponStoneLock &request)
{
	enum Refusal : uint8_t { NOT_IN_BAG = 1 };

	auto &stones = player.data<Armory>().stonesInBag;
	const auto stone = stones.find(request.stone_id);
	if(stone == stones.end())
		return {NOT_IN_BAG, request.stone_id, request.is_locked};
	stone->second.is_locked = request.is_locked;
	return {0, request.stone_id, request.is_locked};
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
	std::vector<DATA_WEAPON_STONE *> stones;
	for(auto &[id, stone] : player.data<Armory>().stonesInBag)
		stones.push_back(&stone);

	const auto sortKey = [](const DATA_WEAPON_STONE *stone) {
		return std::tuple(-table<GoodsCfg>().get(stone->goods_id)->color, stone->goods_id, -stone->lv);
	};
	std::stable_sort(stones.begin(), stones.end(), [&](auto *a, auto *b) { return sortKey(a) < sortKey(b); });

	for(size_t i = 0; i < stones.size(); i++)
		stones[i]->cell = i + 1;
	return {stonesInBag(player)};
}

const Feature weaponStones([](GameServer &server) {
	server.answer<RequestDrawnWeaponStones>(
		[](Player &player, const RequestDrawnWeaponStones &) { return makeFoundStoneList(player); });
	server.answer<DrawWeaponStone>(
		[](Player &player, const DrawWeaponStone &request) { return searchForStone(player, request.type); });
	server.answer<CollectDrawnWeaponStones>(
		[](Player &player, const CollectDrawnWeaponStones &) { return moveFoundStonesToBag(player); });
	server.answer<InsertWeaponStone>(insertStone);
	server.answer<RemoveWeaponStone>(
		[](Player &player, const RemoveWeaponStone &request) { return removeStone(player, request.stone_id); });
	server.answer<FeedWeaponStone>(feedStone);
	server.answer<BuyWeaponStone>([](Player &player, const BuyWeaponStone &request) {
		return buyStone(player, request.stone_id.lower32Bits()); // the client sends the goods id
	});
	server.answer<SetWeaponStoneLock>(setStoneLock);
	server.answer<RequestWeaponStoneBag>(
		[](Player &player, const RequestWeaponStoneBag &) { return WeaponStoneBag{stonesInBag(player)}; });
	server.answer<SortWeaponStoneBag>([](Player &player, const SortWeaponStoneBag &) { return sortBag(player); });
});
}
