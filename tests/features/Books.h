#pragma once
#include "config/tables/ExpCfg.h"
#include "core/Enums.h"
#include "features/mount/MountController.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "gameserver/MountGear.h"
#include "gameserver/Progress.h"

// The amounts that a player owns, by reward type and goods id. Subtract the amounts from before to get the change:
//
//	const Owned before = ownedBy(player);
//	...
//	EXPECT_EQ(ownedBy(player) - before, countRewards(whatWasShown));
struct Owned : std::map<std::pair<int, int>, int64_t> {
	Owned operator-(const Owned &before) const
	{
		Owned change = *this;
		for(auto &[typeAndId, num] : before)
			change[typeAndId] -= num;
		std::erase_if(change, [](auto &entry) { return entry.second == 0; });
		return change;
	}
};

template <class Rewards> Owned countRewards(const Rewards &rewards)
{
	Owned amounts;
	for(auto &item : rewards)
		amounts[{item.type, item.goods_id}] += item.num;
	return amounts;
}

// What the player owns according to the server. The test fails if the client shows other amounts.
inline Owned ownedBy(Player &player)
{
	const auto &role = the<RoleController>();
	const struct {
		int type, amount;
	} clientAmounts[] = {{RewardType::eGold, role.get_gold()},
						 {RewardType::eCoin, role.get_coin()},
						 {RewardType::ePrestige, role.get_prestige()},
						 {RewardType::eExperience, role.get_experience()},
						 {RewardType::ePs, role.get_ps()},
						 {RewardType::eVitality, role.get_strategy()},
						 {RewardType::eFightingSpirit, role.get_fighting_spirit()}};
	Owned onServer, onClient;
	for(auto &[type, amount] : clientAmounts) {
		onServer[{type, 0}] = *currencyAmount(player, type);
		onClient[{type, 0}] = amount;
	}

	const auto sumExpSinceLevelOne = [](int level, int64_t expInThisLevel) {
		int64_t sum = expInThisLevel;
		for(int passedLevel = 1; passedLevel < level; passedLevel++)
			sum += the<ExpCfg>().get(passedLevel)->exp;
		return sum;
	};
	onServer[{RewardType::eExp, 0}] = sumExpSinceLevelOne(player.role.ga.lv, player.role.ga.exp);
	onClient[{RewardType::eExp, 0}] = sumExpSinceLevelOne(role.get_lv(), role.get_exp());

	const auto addGoods = [](Owned &amounts, auto &bag) {
		for(auto &[cell, item] : bag)
			amounts[{RewardType::eGoods, item.goods_id}] += item.num;
	};
	addGoods(onServer, player.data<Bag>().goods);
	addGoods(onServer, player.data<MountGear>().goods);
	addGoods(onClient, the<PackController>().getGoodsList());
	addGoods(onClient, the<MountController>().getMountEquipGoodsInfo().goods);
	EXPECT_EQ(onClient, onServer) << "the client shows other amounts than the server has";

	// These amounts aren't compared, because the client only gets them when the player opens the shops for them.
	for(int points : {RewardType::eGuildDonate, RewardType::eArenaPoint, RewardType::eRichPoint,
					  RewardType::eShootHalberdPoint, RewardType::eRechargePoint})
		onServer[{points, 0}] = *currencyAmount(player, points);
	return onServer;
}
