#include "config/tables/ComposeCfg.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

// Jade stones: setting them into worn equipment, and composing better ones from them.
namespace {
enum Inlay { TAKEN = 1, NO_STONE = 2, WRONG_KIND = 3, NO_MONEY = 4, CLOSED = 5 };
enum Detach { EMPTY = 1, BAG_FULL = 2, TOO_DEAR = 3, NOTHING_WORN = 4 };
enum Upgrade { TOO_FEW = 1, NO_MONEY_FOR_IT = 2, HIGHEST = 3, NOTHING_THERE = 4 };
enum Replace { NO_BETTER = 1, CANNOT_PAY = 3, NONE_THERE = 4 };
enum ComposeAll { NO_GOLD = 1, NOTHING_TO_DO = 2 };

DATA_HOLE_INFO *findJadeHole(DATA_GOODS_BRIEF *item, int hole)
{
	if(!item || hole < 1 || hole > std::ssize(item->equip_info->hole_infos))
		return nullptr;
	return &item->equip_info->hole_infos[hole - 1];
}

const InlayCostRow &jadeCost(int stone)
{
	static constexpr InlayCostRow FREE;
	const InlayCostRow *row = table<EquipPartCfg>().getEquipInlayCost(jadeLevel(stone));
	return row ? *row : FREE;
}

JadeStoneInserted inlayJade(Player &player, const InsertJadeStone &asked)
{
	JadeStoneInserted reply{.part = asked.part, .hole = asked.hole};
	const auto refuse = [&](int why) {
		reply.ret = why;
		return reply;
	};
	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(asked.part);
	DATA_HOLE_INFO *hole = findJadeHole(item, asked.hole);
	const DATA_GOODS_BRIEF *stone = player.data<Bag>().findItem(asked.goods_id);
	if(!hole)
		return refuse(CLOSED);
	if(hole->base_goods_id)
		return refuse(TAKEN);
	if(!stone)
		return refuse(NO_STONE);
	const int id = stone->goods_id;
	if(table<EquipPartCfg>().get(asked.part)->holeTypes[asked.hole - 1] != id / 10000)
		return refuse(WRONG_KIND);
	if(!pay(player, jadeCost(id).inlay_cost_type, jadeCost(id).inlay_cost))
		return refuse(NO_MONEY);
	reply.delete_goods = *stone;
	takeFromBag(player, id, 1);
	hole->base_goods_id = id;
	updateWornItem(player, *item);
	return reply;
}

JadeStoneRemoved detachJade(Player &player, const RemoveJadeStone &asked)
{
	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(asked.part);
	DATA_HOLE_INFO *hole = findJadeHole(item, asked.hole);
	const auto answer = [&](int ret) { return JadeStoneRemoved{uint8_t(ret), asked.part, asked.hole}; };
	if(!hole)
		return answer(NOTHING_WORN);
	const int id = hole->base_goods_id;
	if(!id)
		return answer(EMPTY);
	if(!hasRoomInBag(player, {{RewardType::eGoods, 1, id}}))
		return answer(BAG_FULL);
	if(!pay(player, jadeCost(id).detach_cost_type, jadeCost(id).detach_cost))
		return answer(TOO_DEAR);
	hole->base_goods_id = 0;
	putIntoBag(player, id, 1);
	updateWornItem(player, *item);
	return answer(0);
}

// The stone in the hole counts as one of the stones needed for the next level.
JadeStoneUpgraded upgradeJade(Player &player, const UpgradeJadeStone &asked)
{
	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(asked.part);
	DATA_HOLE_INFO *hole = findJadeHole(item, asked.hole);
	const auto answer = [&](int ret) { return JadeStoneUpgraded{uint8_t(ret), asked.part, asked.hole}; };
	if(!hole || !hole->base_goods_id)
		return answer(NOTHING_THERE);
	const ComposeRow *rule = table<ComposeCfg>().get(hole->base_goods_id);
	if(!rule)
		return answer(HIGHEST);
	if(player.data<Bag>().count(rule->material_id) < rule->required_num - 1)
		return answer(TOO_FEW);
	if(!pay(player, rule->currency_type, rule->currency_num))
		return answer(NO_MONEY_FOR_IT);
	takeFromBag(player, rule->material_id, rule->required_num - 1);
	hole->base_goods_id = rule->target_id;
	updateWornItem(player, *item);
	auto reply = answer(0);
	reply.new_jade_stone = rule->target_id;
	return reply;
}

bool canPayInlay(Player &player, int stone)
{
	const int *money = currencyAmount(player, jadeCost(stone).inlay_cost_type);
	return money && *money >= jadeCost(stone).inlay_cost;
}

// Sets the best stone of the same kind that the player can pay for. The old stone goes into the bag.
JadeStoneReplaced replaceByBetterJade(Player &player, const ReplaceJadeStone &asked)
{
	DATA_GOODS_BRIEF *item = player.data<Wardrobe>().wornItemAt(asked.part);
	DATA_HOLE_INFO *hole = findJadeHole(item, asked.hole);
	const auto answer = [&](int ret) { return JadeStoneReplaced{uint8_t(ret), asked.part, asked.hole}; };
	if(!hole || !hole->base_goods_id)
		return answer(NONE_THERE);
	const int before = hole->base_goods_id;
	int best = before, refusal = NO_BETTER;
	for(auto &[cell, stone] : player.data<Bag>().goods) {
		if(stone.goods_id / 10000 != before / 10000 || jadeLevel(stone.goods_id) <= jadeLevel(best))
			continue;
		if(canPayInlay(player, stone.goods_id))
			best = stone.goods_id;
		else
			refusal = CANNOT_PAY;
	}
	if(best == before)
		return answer(refusal);
	pay(player, jadeCost(best).inlay_cost_type, jadeCost(best).inlay_cost);
	takeFromBag(player, best, 1);
	putIntoBag(player, before, 1);
	hole->base_goods_id = best;
	updateWornItem(player, *item);
	auto reply = answer(0);
	reply.new_jade_stone = best;
	return reply;
}

// What changes in the bag when all stones are composed into better ones, step by step until no more can be composed.
struct ComposePlan {
	std::map<int, int> change; // by goods id
	int coinPrice = 0; // price in coins if the player composes the stones one by one
	int goldPrice() const { return (coinPrice + 999) / 1000; } // price in gold for composing all at once
};

ComposePlan planComposing(Player &player)
{
	std::map<int, int> stones; // in the order of their ids, so lower levels first
	for(auto &[cell, item] : player.data<Bag>().goods)
		if(const auto *goods = table<GoodsCfg>().get(item.goods_id); goods && goods->type == GoodType::eStone)
			stones[item.goods_id] += item.num;
	ComposePlan plan;
	for(auto it = stones.begin(); it != stones.end(); ++it) {
		const ComposeRow *rule = table<ComposeCfg>().get(it->first);
		const int made = rule && rule->currency_type == RewardType::eCoin ? it->second / rule->required_num : 0;
		if(!made)
			continue;
		plan.coinPrice += made * rule->currency_num;
		plan.change[it->first] -= made * rule->required_num;
		plan.change[rule->target_id] += made;
		stones[rule->target_id] += made;
	}
	return plan;
}

AllJadeStonesComposed composeAllJade(Player &player)
{
	const ComposePlan plan = planComposing(player);
	if(plan.change.empty())
		return {NOTHING_TO_DO};
	if(!pay(player, RewardType::eGold, plan.goldPrice()))
		return {NO_GOLD};
	AllJadeStonesComposed reply;
	for(auto &[stone, change] : plan.change)
		if(change < 0)
			takeFromBag(player, stone, -change);
	for(auto &[stone, change] : plan.change)
		if(change > 0) {
			putIntoBag(player, stone, change);
			countActivityProgress(player, ActivityKind::jade, change, jadeLevel(stone));
			reply.add_jade_stone.push_back({RewardType::eGoods, change, stone});
		}
	return reply;
}

const Feature jadeStones([](GameServer &server) {
	server.answer<InsertJadeStone>(inlayJade);
	server.answer<RemoveJadeStone>(detachJade);
	server.answer<UpgradeJadeStone>(upgradeJade);
	server.answer<ReplaceJadeStone>(replaceByBetterJade);
	server.answer<RequestJadeComposingPrice>([](Player &player, const RequestJadeComposingPrice &) {
		return JadeComposingPrice{planComposing(player).goldPrice()};
	});
	server.answer<ComposeAllJadeStones>(
		[](Player &player, const ComposeAllJadeStones &) { return composeAllJade(player); });
});
}
