/*
 * Plays the cases of a table one after another, each with its own hero in its own barrier, and
 * appends a line per case to a result file. A case ends through the win screen, the fail screen or
 * the time limit, and all three lead to handleCaseResult(). That method records the result, leaves
 * the barrier and starts the next case, or the next round once the table is exhausted. Event
 * subscriptions made in start() serve all cases.
 */
#include "harness/Sanity.h"
#include "battle/BattleEvent.h"
#include "config/GameCfg.h"
#include "config/tables/SanityCfg.h"
#include "core/Format.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "features/dungeon/DungeonController.h"
#include "hud/FightingUI.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "ui/FloatingMsg.h"
#include "ui/Screens.h"

namespace {
constexpr bool PASSED = true, FAILED = false; // the results of a barrier
}

// Replaces the result screens of a barrier by callbacks that record the result.
std::shared_ptr<Stage> Sanity::start()
{
	loadTablesAndSheets({"ui/common"});
	the<SanityCfg>().load();
	the<DungeonController>().start();
	the<Huds>().registerHud<FightingUI>(); // only needed for watching the fights

	the<Screens>().registerScreen("DungeonResultUI", [this](auto &) { handleCaseResult(PASSED); });
	the<Screens>().registerScreen("DungeonFailUI", [this](auto &) { handleCaseResult(FAILED); });

	scenes = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) {
		showMsg(fillPlaceholders("第%d轮 用例ID:%d", {roundCounter, caseIndex}));
	});

	hits = the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double) {
		const auto *monster = dynamic_cast<const Monster *>(&target);
		if(!monster || monster->getMonsterType() != MonsterType::eBoss)
			return;
		const double now = the<GameClock>().timeSinceAppStart();
		// The first hit sets both times, and later hits move only the second. Hits at 10, 12 and
		// 25 seconds give a fight of 15 seconds, and a single hit gives 0.
		if(bossFight)
			bossFight->second = now;
		else
			bossFight = {now, now};
	});

	// On a looping map, the hero's AI is switched off. Switch it on again when new monsters appear.
	newMonsters = the<Event>().Register(ON_SCENE_MON_ADDED, [](Obj &) {
		MainRole *hero = the<Game>().getMainRole();
		// Monsters can be added while there is no hero or while he has no brain yet.
		if(!hero || !hero->brain)
			return;
		hero->brain->start();
		FightingUI::setAutofightMarkVisible(true);
	});

	start_one_round();
	return nullptr;
}

void Sanity::start_one_round()
{
	caseIndex = 1;
	openResultFile("sanity", "ID,RemainHp,Evaluation,UsedTime");
	run_one_case();
}

void Sanity::run_one_case()
{
	constexpr double SECONDS_UNTIL_ENTRY = 1;
	constexpr double MAX_SECONDS = 1800; // a hero who needs longer is stuck
	// Later cases are looked up before this method is called, so a missing row here means that the
	// table has no case 1.
	const SanityCase *testCase = the<SanityCfg>().get(caseIndex);
	if(!testCase)
		return showEndAlert();
	replaceHero("主角", testCase->hero);
	const auto enterBarrier = [barrier = testCase->barrier_id] { the<DungeonController>().enterDungeon(barrier, 1); };
	the<Scheduler>().delayCall(enterBarrier, SECONDS_UNTIL_ENTRY);
	// The limit includes the second before the entry. This timer repeats, so it has to be stopped
	// when the case ends.
	timeLimit = the<Timers>().every(MAX_SECONDS, [this](double) { handleCaseResult(FAILED); });
}

// Logs the remaining fighters, to find out why a barrier was lost.
void Sanity::logRemainingFighters() const
{
	for(const Obj *obj : the<Scene>().getObjs())
		if(obj->isFightingObj())
			cclog("%d is left at %d,%d in state %d with hp %d", obj->mTpltID, int(obj->position().x),
				  int(obj->position().y), int(obj->getState()), int(obj->attr.hp));
}

void Sanity::handleCaseResult(bool passed)
{
	// Stopped first, so that the limit of this case can't end the next one as failed.
	timeLimit.stop();
	auto &dungeon = the<DungeonController>();
	const DungeonScore score = dungeon.getDungeonScore();
	// A lost case keeps these zeros: case 7 is written as "7,0,0,0".
	int remainingHp = 0, grade = 0, usedSeconds = 0;
	if(passed) {
		remainingHp = the<Game>().getMainRole()->attr.hp;
		grade = score.grade;
		usedSeconds = score.battleUsedTime;
	} else {
		logRemainingFighters();
	}
	if(bossFight)
		cclog("boss fought for %d seconds", int(bossFight->second - bossFight->first));
	// Otherwise the next boss fight would seem to have begun in this case.
	bossFight.reset();

	const std::string result = fillPlaceholders("%d,%d,%d,%d", {caseIndex, remainingHp, grade, usedSeconds});
	cclog("result line=%s", result);
	writeResult(result);
	caseIndex++;

	dungeon.leaveDungeon();
	the<SceneController>().stopCheckLeaveDungeonTimer(); // there is no server to wait for
	the<HudTimers>().clearTimer(TimerType::eDungeon);
	// The index has already been increased, so this asks for the next case. A round is over when
	// there is none.
	if(the<SanityCfg>().get(caseIndex))
		return run_one_case();

	roundCounter++;
	if(roundCounter <= the<GameCfg>().sanity_times)
		start_one_round();
	else
		showEndAlert();
}
