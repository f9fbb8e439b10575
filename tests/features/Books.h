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
		for(auto &[what, num] : before)
			change[what] -= num;
		std::erase_if(change, [](auto &entry) { return entry.second == 0; });
		return change;
	}
};

template <class Rewards> Owned countRewards(const Rewards &rewards)
{
	Owned all;
	for(auto &item : rewards)
		all[{item.type, item.goods_id}] += item.num;
	return all;
}

// What the player owns according to the server. The test fails if the client shows other amounts.
inline Owned ownedBy(Player &player)
{
	const auto &role = the<RoleController>();
	const std::tuple<int, int> clientAmounts[] = {{RewardType::eGold, role.get_gold()},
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
	const auto experience = [](int level, int64_t rest) { // total experience since level 1
		while(--level > 0)
			rest += the<ExpCfg>().get(level)->exp;
		return rest;
	};
	onServer[{RewardType::eExp, 0}] = experience(player.role.ga.lv, player.role.ga.exp);
	onClient[{RewardType::eExp, 0}] = experience(role.get_lv(), role.get_exp());
	const auto count = [](Owned &all, auto &bag) {
		for(auto &[cell, item] : bag)
			all[{RewardType::eGoods, item.goods_id}] += item.num;
	};
	count(onServer, player.data<Bag>().goods);
	count(onServer, player.data<MountGear>().goods);
	count(onClient, the<PackController>().getGoodsList());
	count(onClient, the<MountController>().getMountEquipGoodsInfo().goods);
	EXPECT_EQ(onClient, onServer) << "the client shows other amounts than the server has";
	// These amounts aren't compared, because the client only gets them when the player opens the shops for them.
	for(int points : {RewardType::eGuildDonate, RewardType::eArenaPoint, RewardType::eRichPoint,
					  RewardType::eShootHalberdPoint, RewardType::eRechargePoint})
		onServer[{points, 0}] = *currencyAmount(player, points);
	return onServer;
}
