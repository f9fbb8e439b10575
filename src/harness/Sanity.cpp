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
constexpr double UNTIL_ENTRY = 1; // seconds until the hero enters the next barrier
constexpr double AT_LONGEST = 1800; // seconds per barrier; a hero who needs longer is stuck
}

// Replaces the result screens of a barrier by callbacks that record the result.
std::shared_ptr<Stage> Sanity::start()
{
	loadTablesAndSheets({"ui/common"});
	the<SanityCfg>().load();
	the<DungeonController>().start();
	the<Huds>().registerHud<FightingUI>(); // only needed for watching the fights
	the<Screens>().registerScreen("DungeonResultUI", [this](auto &) { handleCaseResult(true); });
	the<Screens>().registerScreen("DungeonFailUI", [this](auto &) { handleCaseResult(false); });
	scenes = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) {
		showMsg(fillPlaceholders("第%d轮 用例ID:%d", {roundCounter, caseIndex}));
	});
	blows = the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double) {
		const auto *monster = dynamic_cast<const Monster *>(&target);
		if(!monster || monster->getMonsterType() != MonsterType::eBoss)
			return;
		const double now = the<GameClock>().timeSinceAppStart();
		if(bossFight)
			bossFight->second = now;
		else
			bossFight = {now, now};
	});
	// On a looping map, the hero's AI is switched off. Switch it on again when new monsters appear.
	arrivals = the<Event>().Register(ON_SCENE_MON_ADDED, [](Obj &) {
		if(MainRole *hero = the<Game>().getMainRole(); hero && hero->brain) {
			hero->brain->start();
			FightingUI::setAutofightMarkVisible(true);
		}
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
	const SanityCase *now = the<SanityCfg>().get(caseIndex);
	if(!now)
		return showEndAlert();
	replaceHero("主角", now->hero);
	the<Scheduler>().delayCall([barrier = now->barrier_id] { the<DungeonController>().enterDungeon(barrier, 1); },
							   UNTIL_ENTRY);
	patience = the<Timers>().every(AT_LONGEST, [this](double) { handleCaseResult(false); });
}

// Logs the remaining fighters, to find out why a barrier was lost.
void Sanity::logRemainingFighters() const
{
	for(const Obj *left : the<Scene>().getObjs())
		if(left->isFightingObj())
			cclog("%d is left at %d,%d in state %d with hp %d", left->mTpltID, int(left->position().x),
				  int(left->position().y), int(left->getState()), int(left->attr.hp));
}

void Sanity::handleCaseResult(bool passed)
{
	patience.stop();
	auto &dungeon = the<DungeonController>();
	const DungeonScore score = dungeon.getDungeonScore();
	std::vector<int> line{caseIndex++, 0, 0, 0};
	if(!passed)
		logRemainingFighters();
	else
		line = {line[0], int(the<Game>().getMainRole()->attr.hp), score.grade, score.battleUsedTime};
	if(const auto fight = std::exchange(bossFight, {}))
		cclog("boss fought for %d seconds", int(fight->second - fight->first));
	const std::string result = fillPlaceholders("%d,%d,%d,%d", {line[0], line[1], line[2], line[3]});
	cclog("result line=%s", result);
	writeResult(result);
	dungeon.leaveDungeon();
	the<SceneController>().stopCheckLeaveDungeonTimer(); // there is no server to wait for
	the<HudTimers>().clearTimer(TimerType::eDungeon);
	if(the<SanityCfg>().get(caseIndex))
		return run_one_case();
	if(++roundCounter <= the<GameCfg>().sanity_times)
		start_one_round();
	else
		showEndAlert();
}
