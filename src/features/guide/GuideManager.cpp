#include "features/guide/GuideManager.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideNeeds.h"
#include "features/guide/GuideSight.h"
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
	constexpr int KNOWS = 5; // level at which no player needs this lesson any more
	return !isGuideDone(GUIDE_LOAD_EQUIP) && the<RoleController>().get_lv() < KNOWS;
}

// Whether the bag contains better equipment. Look into the bag itself: if the player closed the game during the lesson
// about equipment, no event reports the items again.
bool hasBetterEquipInBag()
{
	return the<RoleController>().is_function_open(FunctionIDS::Pack) &&
		   std::ranges::any_of(the<PackController>().getGoodsList(),
							   [](auto &it) { return isEquipMorePowerful(it.second.goods_id); });
}
}

void GuideManager::start()
{
	const auto subscribe = [this](auto event, auto call) {
		subscriptions.push_back(the<Event>().Register(event, call));
	};
	subscribe(ON_SKILL_ACTIVATED, [this](int skill, int) { newSkillId = skill; });
	subscribe(ON_REFUSED, [this](int) { // the server refused what the player just did, so the next steps make no sense
		if(isCurGuideForce() && run.hasPlayerJustTapped())
			close_cur_guide();
	});
	subscribe(SHOW_OPEN_FUNCTION_GUIDE, [this](int function) {
		for(auto &guide : allGuides())
			if(guide.function == function)
				return guide.id == GUIDE_TRIAL_DUNGEON_QILIN ? postponeTrialDungeonGuide() : showGuide(guide.id);
	});
	subscriptions.push_back(
		the<GameSocket>().subscribeTo<SCMD12570>([this](const SCMD12570 &) { onOpenDungeonsReceived(); }));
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

void GuideManager::showGuide(int guide)
{
	if(!isTutorialEnabled())
		return;
	const Guide *wanted = findGuide(guide);
	if(!wanted)
		return ccerr("[Guide]: Can't find conf for guide %d, step %d", guide, 1);
	const bool urgent = wanted->kind & Guide::urgent,
			   isCut = the<GameSocket>().get_socket_state() != Connection::connected;
	if(urgent && beginsInTown(wanted) && (isCut || !the<SceneEntry>().isInTown()))
		return queueUrgentGuide(guide);
	if(isCut)
		return;
	if(run.getGuideId() && run.getGuideId() != guide) {
		const bool hasGoneOn = isTeachingFeature() && findGuide(run.getGuideId())->kind == Guide::free &&
							   !isScreenInFront(run.getStep().screen);
		if(!hasGoneOn && (!urgent || (findGuide(run.getGuideId())->kind & Guide::urgent))) {
			cclog("GuideManager: current guide is %d, reject new guide %d", run.getGuideId(), guide);
			if(urgent)
				queueUrgentGuide(guide);
			return;
		}
		close_cur_guide();
	}
	if(canShowGuide(guide)) {
		std::erase(waitingGuides, guide);
		run.begin(*wanted);
	}
}

void GuideManager::check_guide_task()
{
	if(!the<SceneEntry>().isInTown() ||
	   the<GameSocket>().isReplyPending(SCMD30002::command)) // a task is being handed in
		return;
	for(auto &it : allTaskGuides()) {
		const DueGuide due = findDueTaskGuide(it);
		if((run.getGuideId() == it.start || run.getGuideId() == it.finish) && run.getGuideId() != due.guide)
			close_cur_guide(); // the task has reached another state
		if(!due.guide || (run.getGuideId() == due.guide && run.getStepNumber() >= due.step))
			continue;
		if(run.getGuideId() != due.guide)
			showGuide(due.guide);
		if(run.getGuideId() == due.guide && run.getStepNumber() < due.step)
			run.finishStep(due.step);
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
	constexpr int FEEDS_THE_BELL = 43000112;
	check_guide_task();
	if(needsEquipLesson())
		newEquip.clear();
	if(!newEquip.empty())
		showGuide(GUIDE_GET_EQUIP);
	// The guide that feeds the mount needs fodder, which the player wins in a fight. Until then, it has to wait.
	const bool lacks = followUpGuide == GUIDE_ON_MOUNT_SUBGUIDE && !countInBag(MOUNT_FODDER);
	const int next = lacks ? 0 : std::exchange(followUpGuide, 0);
	if(next && (next != GUIDE_EQUIP_UPGRADE_SUBGUIDE || checkEquipCanUpgrade(EquipSubtype::eShoes)))
		queueUrgentGuide(next);
	const auto &tasks = the<TaskController>().getCurrentTasks();
	if(const auto it = tasks.find(FEEDS_THE_BELL); it != tasks.end() && it->second.status == TaskStatus::eDeliverable)
		queueUrgentGuide(GUIDE_SACRED_WEAPON_6);
	// A lesson that begins in town needs all dialogs closed. Screens that reopen together with the town are closed now,
	// before the player sees them. If the player opens a dialog later, the lesson waits until it is closed.
	if(beginsInTown(findGuide(findDueGuide())) && !the<Screens>().isInterruptionBlocked())
		the<UIMgr>().closeAllDlg();
	queueDueGuide();
	if(isGuidePostponed(GUIDE_TRIAL_DUNGEON_QILIN))
		the<TrialBarrierController>().query_info();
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
	const bool gift =
		the<RoleController>().is_function_open(FunctionIDS::Reward) && canShowGuide(GUIDE_TAKE_LEVEL_REWARD);
	return gift ? GUIDE_TAKE_LEVEL_REWARD : 0;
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
		run.finishStep(number + 1);
}

void GuideManager::onGuideEnded(GuideEnd end)
{
	switch(end.why) {
	case GuideEnd::done: return onGuideCompleted();
	case GuideEnd::cut: return leaveScene();
	case GuideEnd::givenUp: return abandonGuide();
	case GuideEnd::overtaken:
		if(findGuide(run.getGuideId())->kind & Guide::urgent)
			queueUrgentGuide(run.getGuideId());
		return abandonGuide();
	case GuideEnd::tooEarly: return runEarlierGuideFirst(end.earlierGuide);
	}
}

void GuideManager::onGuideCompleted()
{
	const bool rechecks = findGuide(run.getGuideId())->kind & Guide::recheck,
			   dressed = run.getGuideId() == GUIDE_GET_EQUIP;
	const int next = run.isAtLastStep() ? 0 : findGuide(run.getGuideId())->followUpGuide;
	markCurrentGuideDone();
	close_cur_guide();
	if(dressed)
		newEquip.clear();
	// Usually the last step leads to a fight, and the follow-up guide starts after it. But if the last step was
	// skipped, another lesson has just led the player to the same fight. So start the follow-up guide at once.
	if(next) {
		followUpGuide = 0;
		if(const auto open = the<UIMgr>().getShowingDlgs(); !open.empty())
			open.back()->hide();
		return showGuide(next);
	}
	if(!rechecks) // the guide may have led into a fight; waiting guides start when the player is back in town
		return;
	check_guide_task();
	// The next guide closes the screen that shows the result. So it waits until the player has closed this screen, or
	// has looked at it for a moment without touching anything. After the guide for new equipment, it always waits until
	// the screen is closed, because the player may still be using the mail or the lottery that the equipment came from.
	const auto hasSeen = [dressed, since = the<Theatre>().engineTime()] {
		const bool rests =
			the<Theatre>().engineTime() >= since + RESULT_SECONDS && the<Input>().lastTouch().time <= since;
		return isTownVisible() || (rests && !dressed);
	};
	const auto goOn = [this] {
		startDueGuide();
		auto &tasks = the<TaskController>();
		tasks.check_find_path_for_acceptable_task();
		tasks.goDeliverTask(); // was postponed while the guide ran
	};
	the<Turns>().enqueue(Turns::followUp, goOn, hasSeen);
}

void GuideManager::leaveScene()
{
	if(run.getGuideId() && run.countsAsDoneIfLeft())
		markCurrentGuideDone();
	else if(run.getGuideId() && (findGuide(run.getGuideId())->kind & Guide::urgent))
		waitingGuides.insert(waitingGuides.begin(), run.getGuideId());
	close_cur_guide();
}

void GuideManager::abandonGuide()
{
	cclog("guide %d ends at step %d: its control is not on the screen", run.getGuideId(), run.getStepNumber());
	const bool away = isTeachingFeature();
	if((findGuide(run.getGuideId())->kind & (Guide::urgent | Guide::forced)) == Guide::urgent)
		markCurrentGuideDone(); // the player can continue without it, and later guides must not wait for it forever
	close_cur_guide();
	if(away)
		check_guide_task();
}

void GuideManager::runEarlierGuideFirst(int earlierGuide)
{
	const int later = run.getGuideId();
	close_cur_guide();
	queueUrgentGuide(later);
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
