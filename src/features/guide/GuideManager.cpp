#include "features/guide/GuideManager.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/guide/GuideNeeds.h"
#include "features/guide/GuideSight.h"
#include "features/guide/TaskGuides.h"
#include "features/pack/PackEvents.h"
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

namespace {
using enum GuideId::Value;

bool isTutorialEnabled()
{
	const auto &cfg = the<GameCfg>();
	return cfg.tutorial && !cfg.isSimulator();
}

bool isOffline()
{
	return the<GameSocket>().get_socket_state() != Connection::connected;
}

bool isTownVisible()
{
	// A locked screen means that something else is about to open.
	return the<UIMgr>().getShowingDlgs().empty() && !the<ScreenLock>().isLocked();
}

bool beginsInTown(int guide)
{
	return guide && findGuide(guide)->beginsInTown();
}

// Whether the player has looked at the result of the last tap for a moment, without touching anything.
bool hasSeenResult(double tapTime)
{
	constexpr double RESULT_SECONDS = 2;
	return the<Theatre>().engineTime() >= tapTime + RESULT_SECONDS && the<Input>().lastTouch().time <= tapTime;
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

// ---------------------------------------------------------------- what starts a guide

void GuideManager::showGuideOfFunction(int function)
{
	const auto guides = allGuides();
	const auto guide = std::ranges::find(guides, function, &Guide::function);
	if(guide == guides.end())
		return;
	if(guide->id == GUIDE_TRIAL_DUNGEON_QILIN)
		postponeTrialDungeonGuide();
	else
		showGuide(guide->id);
}

void GuideManager::onFightStarted()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(hero && hero->getSkillInfoFromSlot(EventTypeSacredWeapon))
		showGuide(GUIDE_SACRED_WEAPON_3);
	if(newSkillId)
		showGuide(GUIDE_SKILL_ATTACK_2);
}

void GuideManager::onArrivedInTown()
{
	check_guide_task();
	if(needsEquipLesson())
		newEquip.clear();
	if(!newEquip.empty())
		showGuide(GUIDE_GET_EQUIP);
	queue.onArrivedInTown();

	// A lesson that begins in town needs all dialogs closed. Screens that reopen together with the town are closed now,
	// before the player sees them. If the player opens a dialog later, the lesson waits until it is closed.
	if(beginsInTown(queue.chooseNextGuide()) && !the<Screens>().isInterruptionBlocked())
		the<UIMgr>().closeAllDlg();
	enqueueNextGuide();

	if(isGuidePostponed(GUIDE_TRIAL_DUNGEON_QILIN))
		the<TrialBarrierController>().query_info();
}

void GuideManager::enqueueNextGuide()
{
	the<Turns>().enqueue(
		Turns::lesson, [this] { startNextGuide(); },
		[this] { return isTownVisible() || !beginsInTown(queue.chooseNextGuide()); });
}

void GuideManager::startNextGuide()
{
	if(const int guide = queue.chooseNextGuide())
		showGuide(guide);
}

void GuideManager::check_guide_task()
{
	const bool isHandingInTask = the<GameSocket>().isReplyPending(TaskDelivered::command);
	if(isHandingInTask || !the<SceneEntry>().isInTown())
		return;

	for(const TaskGuides &task : allTaskGuides()) {
		const DueGuide due = findDueTaskGuide(task);
		const int currentGuide = run.getGuideId();
		const bool isTaskTaught = currentGuide == task.start || currentGuide == task.finish;
		if(isTaskTaught && currentGuide != due.guide)
			close_cur_guide(); // the task has reached another state
		if(due.guide)
			leadThroughTask(due);
	}
}

void GuideManager::leadThroughTask(DueGuide due)
{
	if(run.getGuideId() != due.guide)
		showGuide(due.guide);
	const bool isBehind = run.getGuideId() == due.guide && run.getStepNumber() < due.step;
	if(isBehind)
		run.continueWithStep(due.step);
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
	if(!isGuidePostponed(GUIDE_TRIAL_DUNGEON_QILIN) || !the<TrialBarrierController>().isOpen(TrialType::QI_LING))
		return;
	if(run.getGuideId() == GUIDE_TRIAL_DUNGEON_QILIN) // it has opened the dungeon's screen, which asks the server, too
		return;
	queue.add(GUIDE_TRIAL_DUNGEON_QILIN);
	enqueueNextGuide();
}

// ---------------------------------------------------------------- the start of a guide

void GuideManager::showGuide(int guide)
{
	if(!isTutorialEnabled())
		return;
	const Guide *newGuide = findGuide(guide);
	if(!newGuide)
		return ccerr("[Guide]: Can't find conf for guide %d, step %d", guide, 1);

	const bool mustWaitForTown = newGuide->beginsInTown() && (isOffline() || !the<SceneEntry>().isInTown());
	if(newGuide->isUrgent() && mustWaitForTown)
		return queue.add(guide);
	if(isOffline())
		return;

	const bool isOtherGuideRunning = run.getGuideId() && run.getGuideId() != guide;
	if(isOtherGuideRunning && !canReplaceCurrentGuide(*newGuide)) {
		cclog("GuideManager: current guide is %d, reject new guide %d", run.getGuideId(), guide);
		if(newGuide->isUrgent())
			queue.add(guide);
		return;
	}

	if(isOtherGuideRunning)
		close_cur_guide();
	if(!canShowGuide(guide))
		return;
	queue.remove(guide);
	run.begin(*newGuide);
}

// An urgent guide replaces a guide that isn't urgent. Besides, any guide replaces a free lesson if the player has gone
// on to another screen.
bool GuideManager::canReplaceCurrentGuide(const Guide &newGuide) const
{
	const Guide &currentGuide = *findGuide(run.getGuideId());
	const bool isFreeLesson = isTeachingFeature() && currentGuide.kind == Guide::free;
	if(isFreeLesson && !isScreenInFront(run.getStep().screen))
		return true;
	return newGuide.isUrgent() && !currentGuide.isUrgent();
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
		if(findGuide(run.getGuideId())->isUrgent())
			queue.add(run.getGuideId());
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
		enqueueNextGuideAfter(completed.id);
	}
}

void GuideManager::showFollowUpGuideAtOnce(int guide)
{
	queue.setFollowUp(0);
	const auto openDialogs = the<UIMgr>().getShowingDlgs();
	if(!openDialogs.empty())
		openDialogs.back()->hide();
	showGuide(guide);
}

// The next guide closes the screen that shows the result. So it waits until the player has closed this screen, or has
// looked at it for a moment. After the guide for new equipment, it always waits until the screen is closed, because the
// player may still be using the mail or the lottery that the equipment came from.
void GuideManager::enqueueNextGuideAfter(int completedGuide)
{
	const bool waitsForTown = completedGuide == GUIDE_GET_EQUIP;
	const double completedAt = the<Theatre>().engineTime();
	const auto canStart = [=] { return isTownVisible() || (!waitsForTown && hasSeenResult(completedAt)); };
	const auto start = [this] {
		startNextGuide();
		// These walks had to wait while the guide ran.
		the<TaskController>().check_find_path_for_acceptable_task();
		the<TaskController>().goDeliverTask();
	};
	the<Turns>().enqueue(Turns::followUp, start, canStart);
}

void GuideManager::leaveScene()
{
	const int guide = run.getGuideId();
	if(guide && run.countsAsDoneIfLeft())
		markCurrentGuideDone();
	else if(guide && findGuide(guide)->isUrgent())
		queue.addOldest(guide);
	close_cur_guide();
}

void GuideManager::abandonGuide()
{
	cclog("guide %d ends at step %d: its control is not on the screen", run.getGuideId(), run.getStepNumber());
	const Guide &abandoned = *findGuide(run.getGuideId());
	const bool wasTeachingFeature = isTeachingFeature();
	if(abandoned.isUrgent() && !abandoned.isForced())
		markCurrentGuideDone(); // the player can continue without it, and later guides must not wait for it forever
	close_cur_guide();
	if(wasTeachingFeature)
		check_guide_task();
}

void GuideManager::runEarlierGuideFirst(int earlierGuide)
{
	const int currentGuide = run.getGuideId();
	close_cur_guide();
	queue.add(currentGuide);
	showGuide(earlierGuide);
}

void GuideManager::markCurrentGuideDone()
{
	run.saveStep();
	const Guide &done = *findGuide(run.getGuideId());
	setGuideDone(done.id);
	if(done.followUpGuide)
		queue.setFollowUp(done.followUpGuide);
	if(done.id == GUIDE_SKILL_ATTACK_2)
		newSkillId = 0;
}
