// MainRole: picking up items, and changing the body.
#include "battle/BattleAuthority.h"
#include "battle/fighter/Acts.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SkillCfg.h"
#include "features/dungeon/DungeonController.h"
#include "scene/BodyChanges.h"
#include "scene/Scene.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MainRole.h"
#include <utility>

DropItem *MainRole::checkPickUpItem()
{
	// Needs a scene. The cast gives null both for an id that finds nothing and for an object that
	// is no item.
	auto *item = dynamic_cast<DropItem *>(scene()->findObj(mPendingPickItem));
	if(!item || !item->getCollected())
		return item;
	// Someone has already collected the item, so its id is forgotten.
	mPendingPickItem = {};
	return nullptr;
}

void MainRole::collectPendingPickItem(DropItem &item)
{
	mPendingPickItem = {};
	const PickUp &reward = item.getRewardItem();
	// An amount of 0 means a refill. With a limit of 100 and a force of 30, the item is set to 70.
	if(reward.num == 0 && reward.type == RewardType::eInBattleForceUp)
		item.setAmount(attr.forceLim - attr.force);
	if(reward.num == 0 && reward.type == RewardType::eInBattleHpUp)
		item.setAmount(attr.hpLim - attr.hp);
	the<DungeonController>().collectItem(reward);
	authority().onItemPickedUp(*this, item);
	item.beCollected();
}

// Picks up an item. The skill of a launcher is used at once; for anything else, the hero bends down.
void MainRole::collect()
{
	if(DropItem *item = checkPickUpItem())
		collectPendingPickItem(*item);

	const SlotSkill launcher = mCollectedSkillLauncher;
	// If the launcher's skill can't be used now, the launcher is kept and the hero bends down
	// instead.
	const auto *move = launcher.id ? checkAttackSkill(launcher.id, launcher.level) : nullptr;
	if(move) {
		mCollectedSkillLauncher = {};
		launchSkillMove(*move);
	} else
		tryAct(std::make_shared<PlayOnce>(ObjState::eCOLLECT, "collect"));
}

void MainRole::changeBody(int monsterId, std::optional<double> seconds)
{
	// A changed body can't change again, so `mRealMainRole` leads straight to the hero's own body.
	if(isBodyChanged())
		return;
	const MonsterRow *monster = the<MonsterCfg>().get(monsterId);
	if(!monster)
		return;

	const auto newBody = std::make_shared<MainRole>(monster->res_id);
	newBody->initAsNewBody(*monster, *this, Color::GOLDEN);
	newBody->followers = followers;
	// This pointer keeps the real body alive while the temporary one exists. `shared_from_this`
	// requires that the hero is itself held by a shared_ptr.
	newBody->mRealMainRole = std::static_pointer_cast<MainRole>(shared_from_this());
	the<BodyChanges>().mainRoleChangeBody(newBody, seconds);
}

void MainRole::unchangeBody()
{
	// Does nothing when called on the hero's own body.
	if(mRealMainRole)
		the<BodyChanges>().mainRoleChangeBody(mRealMainRole);
}
