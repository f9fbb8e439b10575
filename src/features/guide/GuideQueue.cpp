#include "features/guide/GuideQueue.h"
#include "core/Enums.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideId.h"
#include "features/guide/GuideNeeds.h"
#include "features/mount/MountRules.h"
#include "features/pack/PackController.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"
#include "features/task/TaskController.h"
#include <algorithm>
#include <utility>

namespace {
using enum GuideId::Value;

// Looks into the bag itself: if the player closed the game during the lesson about equipment, no event reports the
// items again.
bool hasBetterEquipInBag()
{
	if(!the<RoleController>().is_function_open(FunctionIDS::Pack))
		return false;
	return std::ranges::any_of(the<PackController>().getGoodsList(),
							   [](auto &entry) { return isEquipMorePowerful(entry.second.goods_id); });
}

// When a certain task is completed, a guide shows how to feed the bell, a sacred weapon.
bool isTimeToFeedBell()
{
	constexpr int TASK_BEFORE_FEEDING_BELL = 43000112;
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto task = tasks.find(TASK_BEFORE_FEEDING_BELL);
	return task != tasks.end() && task->second.status == TaskStatus::eDeliverable;
}
}

// The other guides stay in the queue, since no other guide teaches the same.
void GuideQueue::add(int guide)
{
	remove(guide);
	waitingGuides.push_back(guide);
}

void GuideQueue::addOldest(int guide)
{
	waitingGuides.insert(waitingGuides.begin(), guide);
}

void GuideQueue::onArrivedInTown()
{
	addFollowUp();
	if(isTimeToFeedBell())
		add(GUIDE_SACRED_WEAPON_6);
}

void GuideQueue::addFollowUp()
{
	// The guide that feeds the mount needs fodder, which the player wins in a fight. Until then, it has to wait.
	if(followUpGuide == GUIDE_ON_MOUNT_SUBGUIDE && !countInBag(MOUNT_FODDER))
		return;

	const int guide = std::exchange(followUpGuide, 0);
	const bool isImpossible = guide == GUIDE_EQUIP_UPGRADE_SUBGUIDE && !checkEquipCanUpgrade(EquipSubtype::eShoes);
	if(guide && !isImpossible)
		add(guide);
}

int GuideQueue::chooseNextGuide()
{
	std::erase_if(waitingGuides, [](int guide) { return !canShowGuide(guide); });

	if(needsEquipLesson() && hasBetterEquipInBag())
		return GUIDE_LOAD_EQUIP;
	if(!waitingGuides.empty())
		return waitingGuides.back();
	if(the<RoleController>().is_function_open(FunctionIDS::Reward) && canShowGuide(GUIDE_TAKE_LEVEL_REWARD))
		return GUIDE_TAKE_LEVEL_REWARD;
	return 0;
}
