#include "features/guide/GuideNeeds.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/KeyValueStore.h"
#include "features/guide/GuideTable.h"
#include "features/role/RoleController.h"
#include "features/task/TaskController.h"
#include "features/wing/WingController.h"

// The stored value is false when the guide is done, and true while it is postponed.
static std::string doneKey(int guide)
{
	return fillPlaceholders("PlayerGuide_%s_%d", {std::to_string(the<RoleController>().getRoleID().value()), guide});
}

bool isGuideDone(int guide)
{
	return !the<KeyValueStore>().getBool(doneKey(guide), true);
}

void setGuideDone(int guide)
{
	the<KeyValueStore>().setBool(doneKey(guide), false);
}

bool isGuidePostponed(int guide)
{
	return the<KeyValueStore>().getBool(doneKey(guide), false);
}

void postponeGuide(int guide)
{
	the<KeyValueStore>().setBool(doneKey(guide), true);
}

bool canShowGuide(int guide)
{
	using enum GuideId::Value;
	// Hero levels. DRESSES_HIMSELF is the last one with the guide for new equipment. KNOWS_RESULTS is the last one with
	// the guides for the result of a fight and its reward cards. GIFT is the first one with the guide to level rewards.
	constexpr int DRESSES_HIMSELF = 30, KNOWS_RESULTS = 5, GIFT = 10;
	const int level = the<RoleController>().get_lv();
	if(guide == GUIDE_MOVE_AND_ATTACK || guide == GUIDE_SKILL_ATTACK)
		return true;
	if(guide == GUIDE_GET_EQUIP)
		return level <= DRESSES_HIMSELF;
	if(guide == GUIDE_TRIAL_WING && the<WingController>().getTriedStatus() != TriedStatus::offered)
		return false; // the trial has been used already
	if(guide == GUIDE_TAKE_LEVEL_REWARD &&
	   (level < GIFT || !isGuideDone(GUIDE_EXP_DUNGEON) || !isGuideDone(GUIDE_GENERAL)))
		return false; // these two guides come first
	for(auto &it : allTaskGuides())
		if(it.start != it.finish && findDueTaskGuide(it).guide == guide)
			return true;
	if((guide == GUIDE_DUNGEON_RESULT || guide == GUIDE_DUNGEON_DRAW) && level > KNOWS_RESULTS)
		return false;
	return !isGuideDone(guide);
}

DueGuide findDueTaskGuide(const TaskGuides &taskGuides)
{
	using namespace TaskStatus;
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto task = tasks.find(taskGuides.task);
	const int status = task == tasks.end() ? int(eDelivered) : task->second.status;
	if(status == eAcceptable)
		return {taskGuides.start, 1};
	if(status == eAccepted)
		return {taskGuides.start, 3};
	return status == eDeliverable ? DueGuide{taskGuides.finish, taskGuides.start == taskGuides.finish ? 3 : 1}
								  : DueGuide();
}
