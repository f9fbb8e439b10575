#include "features/guide/GuideManager.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/Input.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"
#include "features/dungeon/Campaign.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideSight.h"
#include "features/mount/MountRules.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "features/pack/PackRules.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "features/story/StoryMgr.h"
#include "features/task/TaskController.h"
#include "features/wing/WingController.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/NPC.h"
#include "ui/AlertManager.h"
#include "ui/NodeTools.h"
#include "ui/ReplyEvents.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
using enum GuideId::Value;
constexpr double RESTS = 0.1; // seconds that a control stands still before it is pointed at
constexpr double PATIENCE = 8; // that an answer may take
constexpr double LOST = 1; // without a control to point at
constexpr double ABANDONED = 10; // a guide that allows nothing else and has nothing to show
constexpr double ANSWERED = 2; // after a tap
constexpr double ADMIRES = 2; // what his last tap has brought
constexpr int VAIN = 3;

std::string doneKey(int guide)
{
	return fill("PlayerGuide_%s_%d", {std::to_string(the<RoleController>().getRoleID().value()), guide});
}

bool isDone(int guide)
{
	return !the<KeyValueStore>().getBool(doneKey(guide), true);
}

// What a task's state calls for, and from which step on; 0 for nothing.
GuideManager::Info dueFor(const TaskGuides &it)
{
	using namespace TaskStatus;
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto task = tasks.find(it.task);
	const int status = task == tasks.end() ? int(eDelivered) : task->second.status;
	if(status == eAcceptable)
		return {it.start, 1};
	if(status == eAccepted)
		return {it.start, 3};
	return status == eDeliverable ? GuideManager::Info{it.finish, it.start == it.finish ? 3 : 1} : GuideManager::Info();
}

bool mayShow(int guide)
{
	constexpr int DRESSES_HIMSELF = 30, KNOWS_RESULTS = 5, GIFT = 10; // levels
	const int level = the<RoleController>().get_lv();
	if(guide == GUIDE_MOVE_AND_ATTACK || guide == GUIDE_SKILL_ATTACK)
		return true;
	if(guide == GUIDE_GET_EQUIP)
		return level <= DRESSES_HIMSELF;
	if(guide == GUIDE_TRIAL_WING && the<WingController>().getTriedStatus() != TriedStatus::offered)
		return false; // he has had them
	if(guide == GUIDE_TAKE_LEVEL_REWARD && (level < GIFT || !isDone(GUIDE_EXP_DUNGEON) || !isDone(GUIDE_GENERAL)))
		return false; // one thing after the other
	for(auto &it : allTaskGuides())
		if(it.start != it.finish && dueFor(it).guide == guide)
			return true;
	if((guide == GUIDE_DUNGEON_RESULT || guide == GUIDE_DUNGEON_DRAW) && level > KNOWS_RESULTS)
		return false;
	return !isDone(guide);
}

bool isOccupied()
{
	const auto &opened = the<OpenFunction>(); // which waits until no dialog is open
	return !the<SceneEntry>().isEnterSceneCompleted() || the<ScreenLock>().locked() ||
		   the<StoryMgr>().isPlayingStory() || opened.getNewlyOpenFunctionsNum() > 0 ||
		   (opened.isShowingOpenFunction() && the<UIMgr>().getShowingDlgs().empty());
}

bool beginsInTown(const Guide *guide)
{
	return guide && guide->steps[0].screen == TOWN;
}

bool seesTown()
{
	return the<UIMgr>().getShowingDlgs().empty() && !the<ScreenLock>().locked(); // else something else comes soon
}

// First he is taught to look into his bag.
bool learnsToDress()
{
	constexpr int KNOWS = 5; // a level
	return !isDone(GUIDE_LOAD_EQUIP) && the<RoleController>().get_lv() < KNOWS;
}

// He closed the game during that lesson: nothing else would tell him what he could wear.
bool missedHisBag()
{
	return the<RoleController>().is_function_open(FunctionIDS::Pack) &&
		   std::ranges::any_of(the<PackController>().getGoodsList(),
							   [](auto &it) { return isEquipMorePowerful(it.second.goods_id); });
}

bool heroWalks()
{
	const MainRole *hero = the<Game>().getMainRole();
	return hero && hero->path.isFindingPath() && hero->currentAct(); // he may have been stopped
}
}

void GuideManager::start()
{
	const auto hear = [this](auto event, auto call) { subscriptions.push_back(the<Event>().Register(event, call)); };
	hear(ON_SKILL_ACTIVATED, [this](int skill, int) { guideSkill = skill; });
	hear(ON_REFUSED, [this](int) { // what he was told to do: what follows would make no sense
		if(isCurGuideForce() && the<Theatre>().time() - tappedAt < ANSWERED)
			close_cur_guide();
	});
	hear(SHOW_OPEN_FUNCTION_GUIDE, [this](int function) {
		for(auto &guide : allGuides())
			if(guide.function == function)
				return showGuide(guide.id);
	});
	hear(ON_GET_NEW_EQUIP, [this](const std::vector<ObjId> &gained) {
		newEquip.push_back(gained); // a barrier and its cards bring some each
		if(the<Game>().isTown())
			showGuide(GUIDE_GET_EQUIP);
	});
	hear(DIALOG_HIDE, [this](Dialog &, const std::string &) {
		if(!now.guide)
			check_guide_task();
	});
	hear(ON_TASK_STATUS_CHANGE, [this] { check_guide_task(); });
}

// ---------------------------------------------------------------- what begins a guide

void GuideManager::showGuide(int guide)
{
	const auto &cfg = the<GameCfg>();
	if(!cfg.tutorial || cfg.runsTests())
		return;
	const Guide *wanted = guideOf(guide);
	if(!wanted)
		return ccerr("[Guide]: Can't find conf for guide %d, step %d", guide, 1);
	const bool urgent = wanted->kind & Guide::urgent,
			   isCut = the<GameSocket>().get_socket_state() != Connection::connected;
	if(urgent && beginsInTown(wanted) && (isCut || !the<SceneEntry>().isInTown()))
		return keep(guide);
	if(isCut)
		return;
	if(now.guide && now.guide != guide) {
		const bool hasGoneOn = leadsAway() && guideOf(now.guide)->kind == Guide::free && !isInFront(step().screen);
		if(!hasGoneOn && (!urgent || (guideOf(now.guide)->kind & Guide::urgent))) {
			cclog("GuideManager: current guide is %d, reject new guide %d", now.guide, guide);
			if(urgent)
				keep(guide);
			return;
		}
		close_cur_guide();
	}
	if(mayShow(guide))
		begin(*wanted);
}

void GuideManager::begin(const Guide &guide)
{
	now = {guide.id, 1};
	std::erase(pending, guide.id);
	vain = 0;
	tappedAt = -ANSWERED;
	if(beginsInTown(&guide) && (leadsAway() || isCurGuideForce()))
		the<UIMgr>().closeAllDlg();
	if(MainRole *hero = the<Game>().getMainRole(); hero && leadsAway()) {
		hero->path.cancelAutoFindPath();
		the<Turns>().drop(Turns::errand);
		hero->stand();
		for(Obj *obj : the<Scene>().findObjsByType(ObjType::eNPC))
			if(auto *npc = dynamic_cast<NPC *>(obj)) // whom he was to talk to
				npc->setMainRoleFindingPath(false);
	}
	ticks = the<Timers>().every(0, [this](double dt) { watch(dt); });
	go(1);
}

void GuideManager::check_guide_task()
{
	if(!the<SceneEntry>().isInTown() || the<GameSocket>().awaits(SCMD30002::command)) // he has just handed one in
		return;
	for(auto &it : allTaskGuides()) {
		const Info due = dueFor(it);
		if((now.guide == it.start || now.guide == it.finish) && now.guide != due.guide)
			close_cur_guide(); // the task has gone on
		if(!due.guide || (now.guide == due.guide && now.step >= due.step))
			continue;
		if(now.guide != due.guide)
			showGuide(due.guide);
		if(now.guide == due.guide && now.step < due.step)
			advance(due.step);
	}
}

// The latest comes first. Those it came before have their turn later: nobody else would teach what they do.
void GuideManager::keep(int guide)
{
	std::erase(pending, guide);
	pending.push_back(guide);
}

void GuideManager::leaveScene()
{
	if(now.guide && (step().hint || (now.step == length() && (progress.used || step().onlyCloses()))))
		noteDone();
	else if(now.guide && (guideOf(now.guide)->kind & Guide::urgent))
		pending.insert(pending.begin(), now.guide);
	close_cur_guide();
}

void GuideManager::arriveInTown()
{
	constexpr int FEEDS_THE_BELL = 43000112; // a task
	check_guide_task();
	if(learnsToDress())
		newEquip.clear();
	if(!newEquip.empty())
		showGuide(GUIDE_GET_EQUIP);
	const bool lacks = queued == GUIDE_ON_MOUNT_SUBGUIDE && !inBag(MOUNT_FODDER); // he has lost: next time
	const int next = lacks ? 0 : std::exchange(queued, 0);
	if(next && (next != GUIDE_EQUIP_UPGRADE_SUBGUIDE || checkEquipCanUpgrade(EquipSubtype::eShoes)))
		keep(next);
	const auto &tasks = the<TaskController>().getCurrentTasks();
	if(const auto it = tasks.find(FEEDS_THE_BELL); it != tasks.end() && it->second.status == TaskStatus::eDeliverable)
		keep(GUIDE_SACRED_WEAPON_6);
	// A lesson that begins in town closes what stands before it: the screen to which he comes back already now, so that
	// he doesn't see it go. What he opens himself, he may read first.
	const auto needsTown = [this] { return beginsInTown(guideOf(lessonDue())); };
	if(needsTown() && !the<Screens>().holdPlayer())
		the<UIMgr>().closeAllDlg();
	the<Turns>().wait(
		Turns::lesson, [this] { teachWhatIsDue(); }, [=] { return seesTown() || !needsTown(); });
}

void GuideManager::teachWhatIsDue()
{
	if(const int due = lessonDue())
		showGuide(due);
}

int GuideManager::lessonDue()
{
	std::erase_if(pending, [](int guide) { return !mayShow(guide); });
	if(learnsToDress() && missedHisBag())
		return GUIDE_LOAD_EQUIP;
	if(!pending.empty())
		return pending.back();
	const bool gift = the<RoleController>().is_function_open(FunctionIDS::Reward) && mayShow(GUIDE_TAKE_LEVEL_REWARD);
	return gift ? GUIDE_TAKE_LEVEL_REWARD : 0;
}

void GuideManager::beginFight()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(hero && hero->getSkillInfoFromSlot(EventTypeSacredWeapon))
		showGuide(GUIDE_SACRED_WEAPON_3);
	if(guideSkill)
		showGuide(GUIDE_SKILL_ATTACK_2);
}

// ---------------------------------------------------------------- from step to step

const GuideStep &GuideManager::step(int number) const
{
	return guideOf(now.guide)->steps[number - 1];
}

int GuideManager::length() const
{
	return guideOf(now.guide)->steps.size();
}

bool GuideManager::leadsAway() const
{
	return now.guide && !isTaskGuide(now.guide);
}

bool GuideManager::isCurGuideForce() const
{
	return now.guide && (guideOf(now.guide)->kind & Guide::forced) && !step().hint;
}

void GuideManager::go(int number)
{
	overlay.hide();
	now.step = number;
	progress = {};
	waits = lost = 0;
	here = ahead = {};
	input.clear();
	if(Joystick *stick = step(number).screen == BATTLE ? the<Huds>().getJoystick() : nullptr)
		buttons = stick->addListener([this](const JsEvent &event) {
			if(event.value > 0)
				input.insert(event.type);
		});
	lesson = nullptr; // before the next begins
	lesson = teach(now.guide, number, step(number), progress);
}

void GuideManager::finishStep(int guide, int number)
{
	if(now.guide && guide == now.guide)
		advance(number + 1);
}

void GuideManager::advance(int to)
{
	if(to > length())
		return complete();
	tellStep();
	go(to);
}

// The server keeps how far everybody was led. Of hints it knows nothing.
void GuideManager::tellStep() const
{
	if(CHECK_POINT_ENABLED && !step().hint)
		the<RoleController>().save_check_point(now.guide, fill("cp_guide_step_%d", {now.step}));
}

void GuideManager::noteDone()
{
	tellStep();
	const Guide &done = *guideOf(now.guide);
	the<KeyValueStore>().setBool(doneKey(done.id), false);
	if(done.then)
		queued = done.then;
	if(done.id == GUIDE_SKILL_ATTACK_2)
		guideSkill = 0;
}

void GuideManager::complete()
{
	const bool rechecks = guideOf(now.guide)->kind & Guide::recheck, dressed = now.guide == GUIDE_GET_EQUIP;
	const int next = now.step < length() ? guideOf(now.guide)->then : 0;
	noteDone();
	close_cur_guide();
	if(dressed)
		newEquip.clear();
	if(next) { // another lesson has just led him to the same fight, which rests now: he goes on with what he won there
		queued = 0;
		if(const auto open = the<UIMgr>().getShowingDlgs(); !open.empty())
			open.back()->hide();
		return showGuide(next);
	}
	if(!rechecks) // it may have led into a fight: what waits comes in the next town
		return;
	check_guide_task();
	// What comes next closes the screen that shows what he has done. Who goes on there isn't disturbed: he closes it
	// himself, and is led on before he sets out on his own. The mails or the draw that brought what he wears now stay.
	const auto hasSeen = [dressed, since = the<Theatre>().time()] {
		const bool rests = the<Theatre>().time() >= since + ADMIRES && the<Input>().lastTouch().time <= since;
		return seesTown() || (rests && !dressed);
	};
	const auto goOn = [this] {
		teachWhatIsDue();
		auto &tasks = the<TaskController>();
		tasks.check_find_path_for_acceptable_task();
		tasks.goDeliverTask(); // which it has held up
	};
	the<Turns>().wait(Turns::followUp, goOn, hasSeen);
}

void GuideManager::close_cur_guide()
{
	now = {};
	overlay.hide();
	ticks.stop();
	buttons.end();
	lesson = nullptr;
}

// ---------------------------------------------------------------- what the player sees and does

bool GuideManager::Sight::look(const GuideStep &step, double dt)
{
	const Node *control = isInFront(step.screen) ? controlOf(step) : nullptr;
	const auto *button = dynamic_cast<const MenuItem *>(control);
	there = control && control->visibleInTree() && control->opacity() == 255 && (!button || button->enabled());
	const Rect seen = there ? placeOf(*control) : Rect();
	const bool still = seen.width > 0 && std::abs(seen.x - at.x) + std::abs(seen.y - at.y) < 1;
	at = seen;
	rests = still ? rests + dt : 0;
	return rests >= RESTS;
}

void GuideManager::watch(double dt)
{
	if(the<GameSocket>().get_socket_state() != Connection::connected)
		return leaveScene();
	const bool isGone = step().onlyCloses() && !isOpen(step().screen); // however he has closed it
	if(now.step == length() && (progress.used || isGone)) // whatever comes of it
		return complete();
	if(step().hint && the<Screens>().holdPlayer())
		return complete(); // he has begun by himself what it speaks of, and would be told to take it back
	if(isOccupied() || progress.watches || the<Turns>().isArriving())
		return overlay.hide();
	if(step().screen.empty() && !std::exchange(progress.used, true))
		openScreenOf(now.guide);
	progress.used = progress.used || didIt(now.guide, now.step, input);
	const int next = following();
	if(learnsFirst(next))
		return;
	if(comesNext(next, dt))
		return advance(next);
	if(progress.used && (!progress.byItself || isInFront(TOWN))) // else he was quicker than the finger
		return wait(dt);
	// On his way there already he needs no finger, only what is said to him.
	if(step().screen == TOWN && step().words.how == GuideWords::nothing && heroWalks())
		return overlay.hide();
	if(here.look(step(), dt)) {
		lost = 0;
		if(const Rect hole = overlay.hole(); std::abs(hole.x - here.at.x) + std::abs(hole.y - here.at.y) > 2)
			overlay.show(here.at, step(), isCurGuideForce(), [this] { tapped(); });
		return;
	}
	if(!here.there)
		find(dt);
}

void GuideManager::tapped()
{
	progress.used = true;
	tappedAt = the<Theatre>().time();
	if(step().screen != BATTLE) // where he strikes again and again
		ignoreSecondTap(*the<Theatre>().stage()); // it would take back what he was told to do
}

// Some steps are left out when there is nothing to point at.
int GuideManager::following() const
{
	int number = now.step + 1;
	while(number <= length() && step(number).skips && isInFront(step(number).screen) && !controlOf(step(number)))
		number += step(number).skips;
	return number;
}

// A screen may also have opened without the tap that was asked for.
bool GuideManager::comesNext(int number, double dt)
{
	if(number > length() || step(number).screen == BATTLE) // where a lesson brings out the button
		return progress.used;
	const GuideStep &next = step(number);
	if(!progress.used && next.screen == TOWN && isTaskGuide(now.guide))
		return false; // he has only closed the talk: whether he has taken the task, its state tells
	return (progress.used || next.screen != step().screen) && ahead.look(next, dt);
}

// He has closed the game in the middle of an earlier lesson, and lacks what it would have brought.
bool GuideManager::learnsFirst(int number)
{
	const GuideStep *next = number > length() ? nullptr : &step(number);
	if(!next || !next->lack || !isInFront(next->screen) || !controlOf({next->screen, next->lack}) ||
	   !mayShow(next->earlier))
		return false;
	const int later = now.guide;
	close_cur_guide();
	keep(later);
	showGuide(next->earlier);
	return true;
}

void GuideManager::wait(double dt)
{
	overlay.hide();
	waits += heroWalks() || the<Campaign>().isSweeping() ? 0 : dt;
	if(waits < PATIENCE)
		return;
	const int next = now.step + 1;
	if(next <= length() && step(next).screen != step().screen && isInFront(step(next).screen) && !controlOf(step(next)))
		return giveUp(); // he came where he was led, and there is nothing to do; once more might cost him
	progress.used = false;
	waits = 0;
	mayTryAgain();
}

// Nothing stands there to point at: the player may have gone back, or on. What lies over it only hides it for a while.
void GuideManager::find(double dt)
{
	overlay.hide();
	if(const Node *tip = the<TipsManager>().standing(); tip && tip->running()) // he reads; the next touch closes it
		return;
	lost += dt;
	if(lost < LOST || heroWalks())
		return;
	const GuideStep &missing = step();
	if(missing.hint)
		return complete();
	if(isInFront(missing.screen)) {
		const Node *control = controlOf(missing);
		if(control && control->opacity() < 255 && lost < PATIENCE) // it still appears
			return;
		return missing.skips ? advance(now.step + missing.skips) : giveUp();
	}
	if(const int number = whereHeIs()) {
		if(mayTryAgain())
			number > now.step ? advance(number) : go(number);
		return;
	}
	if(isAlertActive() || isOpen(missing.screen)) // he reads what lies over it
		return;
	if(isCurGuideForce() ? lost > ABANDONED : leadsAway()) { // what it spoke of is over
		if(!vain && (guideOf(now.guide)->kind & Guide::urgent)) // or he was quicker than the finger
			keep(now.guide);
		giveUp();
	}
}

// At the nearest step whose control stands before him; 0 for none.
int GuideManager::whereHeIs() const
{
	for(int away = 1; away < length(); away++)
		for(int number : {now.step - away, now.step + away})
			if(number >= 1 && number <= length() && isInFront(step(number).screen) && controlOf(step(number)))
				return number;
	return step(1).screen.empty() && isInFront(TOWN) ? 1 : 0; // that only opens a screen, which was closed
}

// False when it was in vain too often: then another one may run.
bool GuideManager::mayTryAgain()
{
	if(++vain < VAIN || !leadsAway())
		return true;
	giveUp();
	return false;
}

void GuideManager::giveUp()
{
	cclog("guide %d ends at step %d: nothing to point at", now.guide, now.step);
	const bool away = leadsAway();
	if((guideOf(now.guide)->kind & (Guide::urgent | Guide::forced)) == Guide::urgent)
		noteDone(); // he may go on by himself: what comes after it doesn't wait for ever
	close_cur_guide();
	if(away)
		check_guide_task();
}
