/*
 * Plays the test cases one after another and writes a result line per round. run_one_case prepares
 * the attacker and the scene, and startDuel adds the defender after a pause. The first death ends
 * the round, and onRoleDied then starts the next one, so the run is driven by events and not by a
 * loop. It stops at the first case id that has no row.
 */
#include "harness/ArenaSimulator.h"
#include "config/tables/SimulatorCfg.h"
#include "core/Format.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/RoleBrain.h"

namespace {
// Must differ from the hero's id, since both fighters are looked up by id for the result.
constexpr int64_t DEFENDER_ID = BattleRun::HERO + 1;
constexpr int ATTACKER_CAMP = 1, DEFENDER_CAMP = 2;

// Makes the duel longer.
CaseFighter increaseLife(CaseFighter fighter)
{
	constexpr int FACTOR = 3;
	// The limit is derived from hp, not from the old limit: 1000 hp become 3000 of 3000, so the
	// fighter starts at full life.
	fighter.attr.hp = fighter.attr.hpLim = FACTOR * fighter.attr.hp;
	return fighter;
}

void startFighting(Role &role, int camp)
{
	constexpr double DISTANCE_AFTER_ATTACK = 300; // the fighter steps aside after each attack
	role.superBodyOverride = true;
	role.ai().mEscDistAfterAtk = DISTANCE_AFTER_ATTACK;
	role.ai().mAISelectRandomSkill = true;
	role.side.camp = camp;
	role.AIStart();
}
}

std::shared_ptr<Stage> ArenaSimulator::start()
{
	beginSimulation("arena", "ID,Round,Result,AttackerHp,DefenderHp");
	deaths = the<Event>().Register(ON_ROLE_DEATH, [this](Role &dead) { onRoleDied(dead); });
	run_one_case();
	return nullptr;
}

std::string ArenaSimulator::title() const
{
	return fillPlaceholders("用例ID:%d 第%d轮", {caseIndex, roundCounter});
}

void ArenaSimulator::run_one_case()
{
	constexpr double SECONDS_UNTIL_DUEL = 4;
	const ArenaCase *testCase = the<SimulatorCfg>().get_arena_test_case(caseIndex);
	// Ids must follow each other without gaps: with rows 1, 2 and 4, the run ends before case 4.
	if(!testCase)
		return showEndAlert();
	replaceHero("attacker", increaseLife(testCase->attacker));
	startRound(SIMULATOR_SCENE_ID);
	delayCallWithinRound(SECONDS_UNTIL_DUEL, [this] { startDuel(); });
}

void ArenaSimulator::startDuel()
{
	constexpr Vec2 DEFENDER_POSITION{1050, 200};
	// The row exists, because run_one_case checked it and caseIndex changes only after the round
	// has ended.
	const ArenaCase &testCase = *the<SimulatorCfg>().get_arena_test_case(caseIndex);
	MainRole &attacker = *the<Game>().getMainRole();
	attachHPBar(attacker);
	startFighting(attacker, ATTACKER_CAMP);

	const auto defender = addRoleToScene(DEFENDER_ID, "defender", increaseLife(testCase.defender), DEFENDER_POSITION);
	startFighting(*defender, DEFENDER_CAMP);
}

void ArenaSimulator::onRoleDied(const Role &deadRole)
{
	constexpr int ATTACKER_WON = 1, DEFENDER_WON = 2;
	if(!endRound()) // the round has already ended: both fighters died
		return;

	const auto getLife = [](int64_t id) {
		// A fighter who has already left the scene counts as having 0 hp.
		const Obj *fighter = the<Scene>().findObj(ObjId(id));
		return int(fighter ? fighter->attr.hp : 0);
	};
	const bool isDefenderDead = deadRole.getType() == ObjType::eRole; // the attacker is the hero, an eMainRole
	const int result = isDefenderDead ? ATTACKER_WON : DEFENDER_WON;
	writeResult(
		fillPlaceholders("%d,%d,%d,%d,%d", {caseIndex, roundCounter, result, getLife(HERO), getLife(DEFENDER_ID)}));

	// Done after writing, so the line carries the finished round's numbers. With repeat_times 3,
	// the counter reaches 4 after the third round and the next case begins at round 1. A value of
	// 0 still plays one round.
	roundCounter++;
	if(roundCounter > the<SimulatorCfg>().get_arena_test_case(caseIndex)->repeat_times) {
		roundCounter = 1;
		caseIndex++;
	}
	run_one_case();
}
