// The part of DungeonController that handles picked-up items.
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "features/dungeon/DungeonController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"

namespace {
// A sacred weapon that the player owns is stronger when picked up.
void fireSacredWeapon(MainRole &hero, int weapon)
{
	const auto &table = the<SacredWeaponCfg>();
	const SacredWeaponRow *row = table.get(weapon);
	const auto *ownWeapon = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	// A weapon without a row or a skill has nothing to launch, so the pickup has no effect.
	if(!row || !row->skill_id)
		return;
	// An owned weapon with 1 star fires at level 3, capped at the weapon's highest star: with 4
	// stars and a maximum of 5, the level is 5. A weapon that isn't owned fires at level 1.
	const int level = ownWeapon ? std::min(ownWeapon->star + 2, table.getMaxStar(weapon)) : 1;
	hero.collectSkillLauncher(row->skill_id, level);
}
}

void DungeonController::collectItem(const PickUp &item)
{
	MainRole *hero = the<Game>().getMainRole();
	// Comes before the check of the hero, so that currencies and goods count even if the hero is
	// defeated or absent.
	if(isPermanentReward(item.type))
		return collectedItems.add(item);
	if(!hero || hero->attr.hp <= 0) // items don't revive a defeated hero
		return;
	switch(item.type) {
	case RewardType::eChangeWeapon: return hero->changeWeapon(item.goods_id, item.param);
	case RewardType::eChangeBody: return hero->changeBody(item.goods_id, item.num);
	case RewardType::eInBattleHpUp: return hero->hpRecover(item.num);
	case RewardType::eInBattleForceUp: return hero->forceRecover(item.num);
	case RewardType::eSkillLauncher: return hero->collectSkillLauncher(item.goods_id, 1);
	case RewardType::eSacredWeaponLauncher: return fireSacredWeapon(*hero, item.goods_id);
	// Types without an effect on the hero are recorded like permanent rewards, but only while the
	// hero lives.
	default: collectedItems.add(item);
	}
}
