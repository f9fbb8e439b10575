#include "features/guide/GuideNeeds.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/KeyValueStore.h"
#include "features/guide/TaskGuides.h"
#include "features/role/RoleController.h"
#include "features/task/TaskController.h"
#include "features/wing/WingController.h"

namespace {
using enum GuideId::Value;

// What is stored for a guide. Nothing is stored for a new one.
constexpr bool DONE = false, POSTPONED = true;

std::string getStorageKey(int guide)
{
	return fillPlaceholders("PlayerGuide_%s_%d", {std::to_string(the<RoleController>().getRoleID().value()), guide});
}

bool isStoredAs(int guide, bool state)
{
	const bool otherState = !state; // for a new guide
	return the<KeyValueStore>().getBool(getStorageKey(guide), otherState) == state;
}

// A guide for accepting or handing in a task is shown as often as the task needs it.
bool isDueForTaskWithFight(int guide)
{
	for(const TaskGuides &task : allTaskGuides())
		if(!task.isOnlyTalk() && findDueTaskGuide(task).guide == guide)
			return true;
	return false;
}
}

bool isGuideDone(int guide)
{
	return isStoredAs(guide, DONE);
}

void setGuideDone(int guide)
{
	the<KeyValueStore>().setBool(getStorageKey(guide), DONE);
}

bool isGuidePostponed(int guide)
{
	return isStoredAs(guide, POSTPONED);
}

void postponeGuide(int guide)
{
	the<KeyValueStore>().setBool(getStorageKey(guide), POSTPONED);
}

bool canShowGuide(int guide)
{
	constexpr int LAST_LEVEL_FOR_NEW_EQUIP = 30;
	constexpr int LAST_LEVEL_FOR_FIGHT_RESULT = 5; // for the result of a fight and its reward cards
	constexpr int FIRST_LEVEL_FOR_LEVEL_REWARD = 10;

	const int level = the<RoleController>().get_lv();
	switch(guide) {
	case GUIDE_MOVE_AND_ATTACK:
	case GUIDE_SKILL_ATTACK: return true; // in every first fight, even if it is repeated
	case GUIDE_GET_EQUIP: return level <= LAST_LEVEL_FOR_NEW_EQUIP; // for all new equipment until then
	case GUIDE_DUNGEON_RESULT:
	case GUIDE_DUNGEON_DRAW: return level <= LAST_LEVEL_FOR_FIGHT_RESULT && !isGuideDone(guide);

	case GUIDE_TRIAL_WING: {
		const bool isTrialAvailable = the<WingController>().getTriedStatus() == TriedStatus::offered;
		return isTrialAvailable && !isGuideDone(guide);
	}
	case GUIDE_TAKE_LEVEL_REWARD: {
		const bool areEarlierGuidesDone = isGuideDone(GUIDE_EXP_DUNGEON) && isGuideDone(GUIDE_GENERAL);
		return level >= FIRST_LEVEL_FOR_LEVEL_REWARD && areEarlierGuidesDone && !isGuideDone(guide);
	}
	default: return !isGuideDone(guide) || isDueForTaskWithFight(guide);
	}
}

bool needsEquipLesson()
{
	constexpr int FIRST_LEVEL_WITHOUT_LESSON = 5;
	return !isGuideDone(GUIDE_LOAD_EQUIP) && the<RoleController>().get_lv() < FIRST_LEVEL_WITHOUT_LESSON;
}

DueGuide findDueTaskGuide(const TaskGuides &taskGuides)
{
	constexpr int STEP_AFTER_ACCEPTING = 3; // the first two steps lead to the NPC and accept the task
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto task = tasks.find(taskGuides.task);
	if(task == tasks.end())
		return {};

	switch(task->second.status) {
	case TaskStatus::eAcceptable: return {taskGuides.start, 1};
	case TaskStatus::eAccepted: return {taskGuides.start, STEP_AFTER_ACCEPTING};
	case TaskStatus::eDeliverable: return {taskGuides.finish, taskGuides.isOnlyTalk() ? STEP_AFTER_ACCEPTING : 1};
	default: return {};
	}
}
