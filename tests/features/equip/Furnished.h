#pragma once
#include "core/Enums.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/role/RoleController.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"

// For whoever opens the workshop: a hero who has come some way, wears something in most places and has money and
// material, on the server as in his client. Let a moment pass afterwards.
inline void furnish(Player &player, int level = 35, int coins = 3580000)
{
	static constexpr int WORN[][2] = {{81200303, 8}, {81310404, 8}, {81400202, 5},
									  {81500303, 6}, {81600303, 4}, {81800202, 4}};
	auto &role = player.role.ga;
	auto &known = the<RoleController>().getRoleInfo();
	known.lv = role.lv = level;
	role.coin = coins;
	role.gold = 12680;
	role.fighting_spirit = 1240;
	for(int purse : {RewardType::eCoin, RewardType::eGold, RewardType::eFightingSpirit})
		tellPurse(player, purse);
	the<RoleController>().openFunctions({FunctionIDS::Strengthen, FunctionIDS::StrengthenInlay,
										 FunctionIDS::StrengthenWash, FunctionIDS::StrengthenDecompose,
										 FunctionIDS::StrengthenUpgradeQuality, FunctionIDS::MountEquip,
										 FunctionIDS::WeaponForge, FunctionIDS::AttachSoul});
	for(auto &[goods, step] : WORN)
		wear(player, goods, step);
	the<EquipController>().queryInfo();
}
