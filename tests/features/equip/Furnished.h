#pragma once
#include "core/Enums.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/role/RoleController.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

// Prepares the hero for tests of the workshop, on the server and in the client: his level, money, open functions, and
// equipment in most slots. Call `tick` afterwards, so that the replies arrive.
inline void prepareForWorkshop(Player &player, int level = 35, int coins = 3580000)
{
	struct WornItem {
		int goodsId;
		int step;
	};
	static constexpr WornItem WORN_ITEMS[] = {{81200303, 8}, {81310404, 8}, {81400202, 5},
											  {81500303, 6}, {81600303, 4}, {81800202, 4}};
	auto &role = player.role.ga;
	role.lv = level;
	the<RoleController>().getRoleInfo().lv = level;
	role.coin = coins;
	role.gold = 12680;
	role.fighting_spirit = 1240;
	for(int purse : {RewardType::eCoin, RewardType::eGold, RewardType::eFightingSpirit})
		sendCurrencyAmount(player, purse);
	the<RoleController>().setOpenFunctions({FunctionIDS::Strengthen, FunctionIDS::StrengthenInlay,
											FunctionIDS::StrengthenWash, FunctionIDS::StrengthenDecompose,
											FunctionIDS::StrengthenUpgradeQuality, FunctionIDS::MountEquip,
											FunctionIDS::WeaponForge, FunctionIDS::AttachSoul});
	for(const WornItem &item : WORN_ITEMS)
		wearNewItem(player, item.goodsId, item.step);
	the<EquipController>().queryInfo();
}
