#include "features/guide/GuideNeeds.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/KeyValueStore.h"
#include "features/guide/GuideTable.h"
#include "features/guide/TaskGuides.h"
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
	constexpr int LAST_LEVEL_FOR_NEW_EQUIP = 30;
	constexpr int LAST_LEVEL_FOR_FIGHT_RESULT = 5; // for the result of a fight and its reward cards
	constexpr int FIRST_LEVEL_FOR_LEVEL_REWARD = 10;

	const int level = the<RoleController>().get_lv();
	if(guide == GUIDE_MOVE_AND_ATTACK || guide == GUIDE_SKILL_ATTACK)
		return true;
	if(guide == GUIDE_GET_EQUIP)
		return level <= LAST_LEVEL_FOR_NEW_EQUIP;
	if(guide == GUIDE_TRIAL_WING && the<WingController>().getTriedStatus() != TriedStatus::offered)
		return false; // the trial has been used already
	if(guide == GUIDE_TAKE_LEVEL_REWARD) {
		if(level < FIRST_LEVEL_FOR_LEVEL_REWARD)
			return false;
		if(!isGuideDone(GUIDE_EXP_DUNGEON) || !isGuideDone(GUIDE_GENERAL))
			return false; // these two guides come first
	}

	for(const TaskGuides &task : allTaskGuides()) {
		const bool hasFight = task.start != task.finish;
		if(hasFight && findDueTaskGuide(task).guide == guide)
			return true;
	}

	const bool isAboutFightResult = guide == GUIDE_DUNGEON_RESULT || guide == GUIDE_DUNGEON_DRAW;
	if(isAboutFightResult && level > LAST_LEVEL_FOR_FIGHT_RESULT)
		return false;
	return !isGuideDone(guide);
}

DueGuide findDueTaskGuide(const TaskGuides &taskGuides)
{
	using namespace TaskStatus;
	constexpr int STEP_AFTER_ACCEPTING = 3; // the first two steps lead to the NPC and accept the task
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto task = tasks.find(taskGuides.task);
	const int status = task == tasks.end() ? int(eDelivered) : task->second.status;
	switch(status) {
	case eAcceptable: return {taskGuides.start, 1};
	case eAccepted: return {taskGuides.start, STEP_AFTER_ACCEPTING};
	case eDeliverable: {
		const bool isOnlyTalk = taskGuides.start == taskGuides.finish;
		return {taskGuides.finish, isOnlyTalk ? STEP_AFTER_ACCEPTING : 1};
	}
	default: return {};
	}
}
