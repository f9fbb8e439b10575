#include "config/tables/ComposeCfg.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

// Jade stones: setting them into worn equipment, and composing better ones from them.
namespace {
int jadeKind(int stoneGoodsId)
{
	return stoneGoodsId / 10000;
}

// Holes are counted from 1. Returns null if there is no such hole, or no item.
DATA_HOLE_INFO *findJadeHole(DATA_GOODS_BRIEF *item, int hole)
{
	if(!item || hole < 1 || hole > std::ssize(item->equip_info->hole_infos))
		return nullptr;
	return &item->equip_info->hole_infos[hole - 1];
}

const InlayCostRow &jadeCost(int stoneGoodsId)
{
	static constexpr InlayCostRow FREE;
	const InlayCostRow *row = table<EquipPartCfg>().getEquipInlayCost(jadeLevel(stoneGoodsId));
	return row ? *row : FREE;
}

JadeStoneInserted insertJade(Player &player, const InsertJadeStone &request)
{
	enum Refusal : uint8_t { HOLE_OCCUPIED = 1, NO_STONE = 2, WRONG_KIND = 3, NO_MONEY = 4, NO_HOLE = 5 };
	const auto refuse = [&](Refusal reason) { return JadeStoneInserted{reason, request.part, request.hole}; };

	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(request.part);
	DATA_HOLE_INFO *hole = findJadeHole(item, request.hole);
	const DATA_GOODS_BRIEF *stone = player.data<Bag>().findItem(request.goods_id);
	if(!hole)
		return refuse(NO_HOLE);
	if(hole->base_goods_id)
		return refuse(HOLE_OCCUPIED);
	if(!stone)
		return refuse(NO_STONE);

	const int stoneGoodsId = stone->goods_id;
	const int kindForHole = table<EquipPartCfg>().get(request.part)->holeTypes[request.hole - 1];
	if(jadeKind(stoneGoodsId) != kindForHole)
		return refuse(WRONG_KIND);
	if(!pay(player, jadeCost(stoneGoodsId).inlay_cost_type, jadeCost(stoneGoodsId).inlay_cost))
		return refuse(NO_MONEY);

	JadeStoneInserted reply{.part = request.part, .hole = request.hole, .delete_goods = *stone};
	takeFromBag(player, stoneGoodsId, 1);
	hole->base_goods_id = stoneGoodsId;
	updateWornItem(player, *item);
	return reply;
}

JadeStoneRemoved removeJade(Player &player, const RemoveJadeStone &request)
{
	enum Refusal : uint8_t { HOLE_EMPTY = 1, BAG_FULL = 2, NO_MONEY = 3, NO_HOLE = 4 };
	const auto refuse = [&](Refusal reason) { return JadeStoneRemoved{reason, request.part, request.hole}; };

	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(request.part);
	DATA_HOLE_INFO *hole = findJadeHole(item, request.hole);
	if(!hole)
		return refuse(NO_HOLE);
	const int stone = hole->base_goods_id;
	if(!stone)
		return refuse(HOLE_EMPTY);
	if(!hasRoomInBag(player, {{RewardType::eGoods, 1, stone}}))
		return refuse(BAG_FULL);
	if(!pay(player, jadeCost(stone).detach_cost_type, jadeCost(stone).detach_cost))
		return refuse(NO_MONEY);

	hole->base_goods_id = 0;
	putIntoBag(player, stone, 1);
	updateWornItem(player, *item);
	return {0, request.part, request.hole};
}

// The stone in the hole counts as one of the stones needed for the next level.
JadeStoneUpgraded upgradeJade(Player &player, const UpgradeJadeStone &request)
{
	enum Refusal : uint8_t { TOO_FEW_STONES = 1, NO_MONEY = 2, HIGHEST_LEVEL = 3, NO_STONE = 4 };
	const auto refuse = [&](Refusal reason) { return JadeStoneUpgraded{reason, request.part, request.hole}; };

	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(request.part);
	DATA_HOLE_INFO *hole = findJadeHole(item, request.hole);
	if(!hole || !hole->base_goods_id)
		return refuse(NO_STONE);
	const ComposeRow *recipe = table<ComposeCfg>().get(hole->base_goods_id);
	if(!recipe)
		return refuse(HIGHEST_LEVEL);
	const int stonesFromBag = recipe->required_num - 1;
	if(player.data<Bag>().count(recipe->material_id) < stonesFromBag)
		return refuse(TOO_FEW_STONES);
	if(!pay(player, recipe->currency_type, recipe->currency_num))
		return refuse(NO_MONEY);

	takeFromBag(player, recipe->material_id, stonesFromBag);
	hole->base_goods_id = recipe->target_id;
	updateWornItem(player, *item);
	return {0, request.part, request.hole, recipe->target_id};
}

bool canPayInlay(Player &player, int stone)
{
	const int *balance = currencyAmount(player, jadeCost(stone).inlay_cost_type);
	return balance && *balance >= jadeCost(stone).inlay_cost;
}

// Sets the best stone of the same kind that the player can pay for. The old stone goes into the bag.
JadeStoneReplaced replaceByBetterJade(Player &player, const ReplaceJadeStone &request)
{
	enum Refusal : uint8_t { NO_BETTER_STONE = 1, NO_MONEY = 3, NO_STONE = 4 };
	const auto refuse = [&](Refusal reason) { return JadeStoneReplaced{reason, request.part, request.hole}; };

	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(request.part);
	DATA_HOLE_INFO *hole = findJadeHole(item, request.hole);
	if(!hole || !hole->base_goods_id)
		return refuse(NO_STONE);

	const int oldStone = hole->base_goods_id;
	int bestStone = oldStone;
	bool foundTooExpensiveStone = false;
	for(auto &[cell, stone] : player.data<Bag>().goods) {
		const bool isSameKind = jadeKind(stone.goods_id) == jadeKind(oldStone);
		if(!isSameKind || jadeLevel(stone.goods_id) <= jadeLevel(bestStone))
			continue;
		if(canPayInlay(player, stone.goods_id))
			bestStone = stone.goods_id;
		else
			foundTooExpensiveStone = true;
	}
	if(bestStone == oldStone)
		return refuse(foundTooExpensiveStone ? NO_MONEY : NO_BETTER_STONE);

	pay(player, jadeCost(bestStone).inlay_cost_type, jadeCost(bestStone).inlay_cost);
	takeFromBag(player, bestStone, 1);
	putIntoBag(player, oldStone, 1);
	hole->base_goods_id = bestStone;
	updateWornItem(player, *item);
	return {0, request.part, request.hole, bestStone};
}

// ---------------------------------------------------------------- composing all stones at once

// What changes in the bag when all stones are composed into better ones, step by step until no more can be composed.
struct ComposePlan {
	std::map<int, int> changes; // number of stones gained or used up, by goods id
	std::map<int, int> composed; // number of composed stones by goods id, including those used up in a later step
	int coinPrice = 0; // price in coins if the player composes the stones one by one

	int goldPrice() const // for composing all at once
	{
		constexpr int COINS_PER_GOLD = 1000;
		return (coinPrice + COINS_PER_GOLD - 1) / COINS_PER_GOLD; // rounded up
	}
};

std::map<int, int> countStonesInBag(Player &player)
{
	std::map<int, int> stones;
	for(auto &[cell, item] : player.data<Bag>().goods) {
		const GoodsRow *goods = table<GoodsCfg>().get(item.goods_id);
		if(goods && goods->type == GoodType::eStone)
			stones[item.goods_id] += item.num;
	}
	return stones;
}

ComposePlan planComposing(Player &player)
{
	ComposePlan plan;
	// The map is sorted by id, so lower levels come first. The loop also reaches the stones that it adds.
	std::map<int, int> stones = countStonesInBag(player);
	for(auto &[stone, count] : stones) {
		const ComposeRow *recipe = table<ComposeCfg>().get(stone);
		if(!recipe || recipe->currency_type != RewardType::eCoin)
			continue;
		const int composed = count / recipe->required_num;
		if(!composed)
			continue;

		plan.coinPrice += composed * recipe->currency_num;
		plan.changes[stone] -= composed * recipe->required_num;
		plan.changes[recipe->target_id] += composed;
		plan.composed[recipe->target_id] += composed;
		stones[recipe->target_id] += composed;
	}
	return plan;
}

AllJadeStonesComposed composeAllJade(Player &player)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NOTHING_TO_COMPOSE = 2 };

	const ComposePlan plan = planComposing(player);
	if(plan.changes.empty())
		return {NOTHING_TO_COMPOSE};
	if(!pay(player, RewardType::eGold, plan.goldPrice()))
		return {NO_GOLD};

	// Take all stones first, so that the new ones find room in the bag.
	for(auto &[stone, change] : plan.changes)
		if(change < 0)
			takeFromBag(player, stone, -change);

	AllJadeStonesComposed reply;
	for(auto &[stone, change] : plan.changes)
		if(change > 0) {
			putIntoBag(player, stone, change);
			reply.add_jade_stone.push_back({RewardType::eGoods, change, stone});
		}
	for(auto &[stone, count] : plan.composed)
		countActivityProgress(player, ActivityKind::jade, count, jadeLevel(stone));
	return reply;
}

const Feature jadeStones([](GameServer &server) {
	server.answer<InsertJadeStone>(insertJade);
	server.answer<RemoveJadeStone>(removeJade);
	server.answer<UpgradeJadeStone>(upgradeJade);
	server.answer<ReplaceJadeStone>(replaceByBetterJade);
	server.answer<RequestJadeComposingPrice>([](Player &player, const RequestJadeComposingPrice &) {
		return JadeComposingPrice{planComposing(player).goldPrice()};
	});
	server.answer<ComposeAllJadeStones>(
		[](Player &player, const ComposeAllJadeStones &) { return composeAllJade(player); });
});
}
