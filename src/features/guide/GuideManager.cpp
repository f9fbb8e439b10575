#include "features/guide/GuideManager.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/guide/GuideNeeds.h"
#include "features/guide/GuideSight.h"
#include "features/guide/TaskGuides.h"
#include "features/task/TaskController.h"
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
	subscribe(ON_REFUSED, [this](int) { // the server refused what the player just did, so the next steps make no sense
		if(isCurGuideForce() && run.hasPlayerJustTapped())
			close_cur_guide();
	});

	subscribe(SHOW_OPEN_FUNCTION_GUIDE, [this](int function) { showGuideOfFunction(function); });
	subscribe(DIALOG_HIDE, [this](Dialog &, const std::string &) {
		if(!run.getGuideId())
			check_guide_task();
	});
	subscribe(ON_TASK_STATUS_CHANGE, [this] { check_guide_task(); });

	newEquipLesson.start();
	newSkillLesson.start();
	trialLesson.start();
}

// ---------------------------------------------------------------- what starts a guide

void GuideManager::showGuideOfFunction(int function)
{
	if(!isTutorialEnabled())
		return;
	const auto guides = allGuides();
	const auto guide = std::ranges::find(guides, function, &Guide::function);
	if(guide == guides.end())
		return;
	if(guide->id == GUIDE_TRIAL_DUNGEON_QILIN) // its dungeon may be closed today
		trialLesson.postpone();
	else
		showGuide(guide->id);
}

void GuideManager::onFightStarted()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(hero && hero->getSkillInfoFromSlot(EventTypeSacredWeapon))
		showGuide(GUIDE_SACRED_WEAPON_3);
	newSkillLesson.onFightStarted();
}

void GuideManager::onArrivedInTown()
{
	check_guide_task();
	newEquipLesson.onArrivedInTown();
	queue.onArrivedInTown();

	// A lesson that begins in town needs all dialogs closed. Screens that reopen together with the town are closed now,
	// before the player sees them. If the player opens a dialog later, the lesson waits until it is closed.
	if(beginsInTown(queue.chooseNextGuide()) && !the<Screens>().isInterruptionBlocked())
		the<UIMgr>().closeAllDlg();
	enqueueNextGuide();
	trialLesson.onArrivedInTown();
}

void GuideManager::showGuideWhenFree(int guide)
{
	queue.add(guide);
	enqueueNextGuide();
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
	const Guide &currentGuide = *run.getGuide();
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

void GuideManager::onGuideEnded(const GuideEnd &end)
{
	const Guide &guide = end.guide;
	if(end.isDone)
		onGuideDone(guide);

	switch(end.why) {
	case GuideEnd::completed: return continueAfter(guide, !end.wasAtLastStep);
	case GuideEnd::interrupted:
		if(!end.isDone && guide.isUrgent())
			queue.addOldest(guide.id);
		return;

	case GuideEnd::overtaken:
		if(guide.isUrgent())
			queue.add(guide.id);
		[[fallthrough]];
	case GuideEnd::givenUp:
		if(!isTaskGuide(guide.id)) // a guide for a task would begin again at once
			check_guide_task();
		return;

	case GuideEnd::tooEarly: queue.add(guide.id); return showGuide(end.earlierGuide);
	}
}

void GuideManager::onGuideDone(const Guide &guide)
{
	setGuideDone(guide.id);
	if(guide.followUpGuide)
		queue.setFollowUp(guide.followUpGuide);
	newEquipLesson.onGuideDone(guide.id);
	newSkillLesson.onGuideDone(guide.id);
}

void GuideManager::continueAfter(const Guide &completedGuide, bool wasLastStepSkipped)
{
	// Usually the last step leads to a fight, and the follow-up guide starts after it. But if the last step was
	// skipped, another lesson has just led the player to the same fight. So start the follow-up guide at once.
	if(wasLastStepSkipped && completedGuide.followUpGuide)
		return showFollowUpGuideAtOnce(completedGuide.followUpGuide);

	// Other guides may have led into a fight. Then the waiting guides start when the player is back in town.
	if(completedGuide.kind & Guide::recheck) {
		check_guide_task();
		enqueueNextGuideAfter(completedGuide);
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
// looked at it for a moment.
void GuideManager::enqueueNextGuideAfter(const Guide &completedGuide)
{
	const bool waitsForTown = completedGuide.kind & Guide::keepsScreen;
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
