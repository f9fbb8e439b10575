#include "features/guide/GuideManager.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideNeeds.h"
#include "features/guide/GuideSight.h"
#include "features/guide/TaskGuides.h"
#include "features/mount/MountRules.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "features/task/TaskController.h"
#include "features/trial/TrialBarrierController.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/ReplyEvents.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
using enum GuideId::Value;
constexpr double RESULT_SECONDS = 2; // seconds in which the player can look at the result of the last tap

bool beginsInTown(const Guide *guide)
{
	return guide && guide->steps[0].screen == TOWN;
}

bool isTownVisible()
{
	// A locked screen means that something else is about to open.
	return the<UIMgr>().getShowingDlgs().empty() && !the<ScreenLock>().isLocked();
}

bool isTutorialEnabled()
{
	const auto &cfg = the<GameCfg>();
	return cfg.tutorial && !cfg.isSimulator();
}

// Whether the player still has to learn how to put on equipment from the bag. This lesson starts before any waiting
// guide.
bool needsEquipLesson()
{
	constexpr int FIRST_LEVEL_WITHOUT_LESSON = 5;
	return !isGuideDone(GUIDE_LOAD_EQUIP) && the<RoleController>().get_lv() < FIRST_LEVEL_WITHOUT_LESSON;
}

// Whether the bag contains better equipment. Look into the bag itself: if the player closed the game during the lesson
// about equipment, no event reports the items again.
bool hasBetterEquipInBag()
{
	if(!the<RoleController>().is_function_open(FunctionIDS::Pack))
		return false;
	return std::ranges::any_of(the<PackController>().getGoodsList(),
							   [](auto &entry) { return isEquipMorePowerful(entry.second.goods_id); });
}

bool isUrgent(const Guide &guide)
{
	return guide.kind & Guide::urgent;
}
}

void GuideManager::start()
{
	const auto subscribe = [this](auto event, auto handler) {
		subscriptions.push_back(the<Event>().Register(event, handler));
	};
	subscribe(ON_SKILL_ACTIVATED, [this](int skill, int) { newSkillId = skill; });
	subscribe(ON_REFUSED, [this](int) { // the server refused what the player just did, so the next steps make no sense
		if(isCurGuideForce() && run.hasPlayerJustTapped())
			close_cur_guide();
	});

	subscribe(SHOW_OPEN_FUNCTION_GUIDE, [this](int function) { showGuideOfFunction(function); });
	subscriptions.push_back(
		the<GameSocket>().subscribeTo<TrialList>([this](const TrialList &) { onOpenDungeonsReceived(); }));
	subscribe(ON_GET_NEW_EQUIP, [this](const std::vector<ObjId> &gained) {
		newEquip.push_back(gained); // the rewards of a barrier and of its cards arrive separately
		if(the<Game>().isTown())
			showGuide(GUIDE_GET_EQUIP);
	});

	subscribe(DIALOG_HIDE, [this](Dialog &, const std::string &) {
		if(!run.getGuideId())
			check_guide_task();
	});
	subscribe(ON_TASK_STATUS_CHANGE, [this] { check_guide_task(); });
}

// ---------------------------------------------------------------- the start of a guide

void GuideManager::showGuideOfFunction(int function)
{
	for(const Guide &guide : allGuides()) {
		if(guide.function != function)
			continue;
		if(guide.id == GUIDE_TRIAL_DUNGEON_QILIN)
			postponeTrialDungeonGuide();
		else
			showGuide(guide.id);
		return;
	}
}

void GuideManager::showGuide(int guide)
{
	if(!isTutorialEnabled())
		return;
	const Guide *newGuide = findGuide(guide);
	if(!newGuide)
		return ccerr("[Guide]: Can't find conf for guide %d, step %d", guide, 1);

	const bool isOffline = the<GameSocket>().get_socket_state() != Connection::connected;
	const bool needsTown = beginsInTown(newGuide) && (isOffline || !the<SceneEntry>().isInTown());
	if(isUrgent(*newGuide) && needsTown)
		return queueUrgentGuide(guide);
	if(isOffline)
		return;

	const bool isOtherGuideRunning = run.getGuideId() && run.getGuideId() != guide;
	if(isOtherGuideRunning) {
		if(!canReplaceCurrentGuide(*newGuide)) {
			cclog("GuideManager: current guide is %d, reject new guide %d", run.getGuideId(), guide);
			if(isUrgent(*newGuide))
				queueUrgentGuide(guide);
			return;
		}
		close_cur_guide();
	}

	if(canShowGuide(guide)) {
		std::erase(waitingGuides, guide);
		run.begin(*newGuide);
	}
}

// An urgent guide replaces a guide that isn't urgent. Besides, any guide replaces a free lesson if the player has gone
// on to another screen.
bool GuideManager::canReplaceCurrentGuide(const Guide &newGuide) const
{
	const Guide &currentGuide = *findGuide(run.getGuideId());
	const bool isFreeLesson = isTeachingFeature() && currentGuide.kind == Guide::free;
	if(isFreeLesson && !isScreenInFront(run.getStep().screen))
		return true;
	return isUrgent(newGuide) && !isUrgent(currentGuide);
}

void GuideManager::check_guide_task()
{
	const bool isHandingInTask = the<GameSocket>().isReplyPending(TaskDelivered::command);
	if(isHandingInTask || !the<SceneEntry>().isInTown())
		return;

	for(const TaskGuides &taskGuides : allTaskGuides()) {
		const DueGuide due = findDueTaskGuide(taskGuides);
		const bool isTaskTaught = run.getGuideId() == taskGuides.start || run.getGuideId() == taskGuides.finish;
		if(isTaskTaught && run.getGuideId() != due.guide)
			close_cur_guide(); // the task has reached another state

		if(!due.guide)
			continue;
		if(run.getGuideId() != due.guide)
			showGuide(due.guide);
		if(run.getGuideId() == due.guide && run.getStepNumber() < due.step)
			run.continueWithStep(due.step);
	}
}

// The guide that was added last runs first. The others stay in the queue, since no other guide teaches the same.
void GuideManager::queueUrgentGuide(int guide)
{
	std::erase(waitingGuides, guide);
	waitingGuides.push_back(guide);
}

void GuideManager::onArrivedInTown()
{
	// When this task is completed, a guide shows how to feed the bell, a sacred weapon.
	constexpr int TASK_BEFORE_FEEDING_BELL = 43000112;

	check_guide_task();
	if(needsEquipLesson())
		newEquip.clear();
	if(!newEquip.empty())
		showGuide(GUIDE_GET_EQUIP);

	queueFollowUpGuide();
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto task = tasks.find(TASK_BEFORE_FEEDING_BELL);
	if(task != tasks.end() && task->second.status == TaskStatus::eDeliverable)
		queueUrgentGuide(GUIDE_SACRED_WEAPON_6);

	// A lesson that begins in town needs all dialogs closed. Screens that reopen together with the town are closed now,
	// before the player sees them. If the player opens a dialog later, the lesson waits until it is closed.
	if(beginsInTown(findGuide(findDueGuide())) && !the<Screens>().isInterruptionBlocked())
		the<UIMgr>().closeAllDlg();
	queueDueGuide();

	if(isGuidePostponed(GUIDE_TRIAL_DUNGEON_QILIN))
		the<TrialBarrierController>().query_info();
}

void GuideManager::queueFollowUpGuide()
{
	// The guide that feeds the mount needs fodder, which the player wins in a fight. Until then, it has to wait.
	if(followUpGuide == GUIDE_ON_MOUNT_SUBGUIDE && !countInBag(MOUNT_FODDER))
		return;

	const int guide = followUpGuide;
	followUpGuide = 0;
	if(guide == GUIDE_EQUIP_UPGRADE_SUBGUIDE && !checkEquipCanUpgrade(EquipSubtype::eShoes))
		return;
	if(guide)
		queueUrgentGuide(guide);
}

void GuideManager::queueDueGuide()
{
	the<Turns>().enqueue(
		Turns::lesson, [this] { startDueGuide(); },
		[this] { return isTownVisible() || !beginsInTown(findGuide(findDueGuide())); });
}

// The dungeon of this lesson is closed on some days. So ask the server which dungeons are open today.
void GuideManager::postponeTrialDungeonGuide()
{
	if(!isTutorialEnabled() || isGuideDone(GUIDE_TRIAL_DUNGEON_QILIN))
		return;
	postponeGuide(GUIDE_TRIAL_DUNGEON_QILIN);
	the<TrialBarrierController>().query_info();
}

void GuideManager::onOpenDungeonsReceived()
{
	// Do nothing while this guide runs, because it opens the dungeon's screen, which sends the same request.
	if(!isGuidePostponed(GUIDE_TRIAL_DUNGEON_QILIN) || !the<TrialBarrierController>().isOpen(TrialType::QI_LING) ||
	   run.getGuideId() == GUIDE_TRIAL_DUNGEON_QILIN)
		return;
	queueUrgentGuide(GUIDE_TRIAL_DUNGEON_QILIN);
	queueDueGuide();
}

void GuideManager::startDueGuide()
{
	if(const int due = findDueGuide())
		showGuide(due);
}

int GuideManager::findDueGuide()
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

void GuideManager::onFightStarted()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(hero && hero->getSkillInfoFromSlot(EventTypeSacredWeapon))
		showGuide(GUIDE_SACRED_WEAPON_3);
	if(newSkillId)
		showGuide(GUIDE_SKILL_ATTACK_2);
}

// ---------------------------------------------------------------- the end of a guide

void GuideManager::finishStep(int guide, int number)
{
	if(run.getGuideId() && guide == run.getGuideId())
		run.continueWithStep(number + 1);
}

void GuideManager::onGuideEnded(GuideEnd end)
{
	switch(end.why) {
	case GuideEnd::done: return onGuideCompleted();
	case GuideEnd::cut: return leaveScene();
	case GuideEnd::givenUp: return abandonGuide();
	case GuideEnd::overtaken:
		if(isUrgent(*findGuide(run.getGuideId())))
			queueUrgentGuide(run.getGuideId());
		return abandonGuide();
	case GuideEnd::tooEarly: return runEarlierGuideFirst(end.earlierGuide);
	}
}

void GuideManager::onGuideCompleted()
{
	const Guide &completed = *findGuide(run.getGuideId());
	const bool wasLastStepSkipped = !run.isAtLastStep();
	markCurrentGuideDone();
	close_cur_guide();
	if(completed.id == GUIDE_GET_EQUIP)
		newEquip.clear();

	// Usually the last step leads to a fight, and the follow-up guide starts after it. But if the last step was
	// skipped, another lesson has just led the player to the same fight. So start the follow-up guide at once.
	if(wasLastStepSkipped && completed.followUpGuide)
		return showFollowUpGuideAtOnce(completed.followUpGuide);

	// Other guides may have led into a fight. Then the waiting guides start when the player is back in town.
	if(completed.kind & Guide::recheck) {
		check_guide_task();
		queueNextGuide(completed.id);
	}
}

void GuideManager::showFollowUpGuideAtOnce(int guide)
{
	followUpGuide = 0;
	const auto openDialogs = the<UIMgr>().getShowingDlgs();
	if(!openDialogs.empty())
		openDialogs.back()->hide();
	showGuide(guide);
}

// The next guide closes the screen that shows the result. So it waits until the player has closed this screen, or has
// looked at it for a moment without touching anything. After the guide for new equipment, it always waits until the
// screen is closed, because the player may still be using the mail or the lottery that the equipment came from.
void GuideManager::queueNextGuide(int completedGuide)
{
	const bool waitsForTown = completedGuide == GUIDE_GET_EQUIP;
	const double completedAt = the<Theatre>().engineTime();
	const auto canStart = [waitsForTown, completedAt] {
		const bool hasSeenResult =
			the<Theatre>().engineTime() >= completedAt + RESULT_SECONDS && the<Input>().lastTouch().time <= completedAt;
		return isTownVisible() || (hasSeenResult && !waitsForTown);
	};
	const auto start = [this] {
		startDueGuide();
		auto &tasks = the<TaskController>();
		tasks.check_find_path_for_acceptable_task();
		tasks.goDeliverTask(); // was postponed while the guide ran
	};
	the<Turns>().enqueue(Turns::followUp, start, canStart);
}

void GuideManager::leaveScene()
{
	const int guide = run.getGuideId();
	if(guide && run.countsAsDoneIfLeft())
		markCurrentGuideDone();
	else if(guide && isUrgent(*findGuide(guide)))
		waitingGuides.insert(waitingGuides.begin(), guide);
	close_cur_guide();
}

void GuideManager::abandonGuide()
{
	cclog("guide %d ends at step %d: its control is not on the screen", run.getGuideId(), run.getStepNumber());
	const Guide &abandoned = *findGuide(run.getGuideId());
	const bool wasTeachingFeature = isTeachingFeature();
	const bool isForced = abandoned.kind & Guide::forced;
	if(isUrgent(abandoned) && !isForced)
		markCurrentGuideDone(); // the player can continue without it, and later guides must not wait for it forever
	close_cur_guide();
	if(wasTeachingFeature)
		check_guide_task();
}

void GuideManager::runEarlierGuideFirst(int earlierGuide)
{
	const int currentGuide = run.getGuideId();
	close_cur_guide();
	queueUrgentGuide(currentGuide);
	showGuide(earlierGuide);
}

void GuideManager::markCurrentGuideDone()
{
	run.saveStep();
	const Guide &done = *findGuide(run.getGuideId());
	setGuideDone(done.id);
	if(done.followUpGuide)
		followUpGuide = done.followUpGuide;
	if(done.id == GUIDE_SKILL_ATTACK_2)
		newSkillId = 0;
}
