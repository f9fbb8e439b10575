#include "harness/ArenaSimulator.h"
#include "config/tables/SimulatorCfg.h"
#include "core/Format.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/RoleBrain.h"

namespace {
constexpr int64_t DEFENDER = BattleRun::HERO + 1;
constexpr double UNTIL_DUEL = 4; // seconds from the start of the round to the duel
constexpr Vec2 DEFENDER_AT{1050, 200};

CaseFighter lasting(CaseFighter fighter)
{
	constexpr int LONGER = 3;
	fighter.attr.hp = fighter.attr.hpLim = LONGER * fighter.attr.hp;
	return fighter;
}

void letFight(Role &role, int camp)
{
	constexpr double STEPS_ASIDE = 300;
	role.superBodyOverride = true;
	role.ai().mEscDistAfterAtk = STEPS_ASIDE;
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
	const ArenaCase *now = the<SimulatorCfg>().get_arena_test_case(caseIndex);
	if(!now)
		return showEndAlert();
	replaceHero("attacker", lasting(now->attacker));
	startRound(SIMULATOR_SCENE_ID);
	delayCallWithinRound(UNTIL_DUEL, [this] { startDuel(); });
}

void ArenaSimulator::startDuel()
{
	const ArenaCase &now = *the<SimulatorCfg>().get_arena_test_case(caseIndex);
	MainRole &attacker = *the<Game>().getMainRole();
	attachHPBar(attacker);
	letFight(attacker, 1);
	letFight(*addRoleToScene(DEFENDER, "defender", lasting(now.defender), DEFENDER_AT), 2);
}

void ArenaSimulator::onRoleDied(const Role &dead)
{
	constexpr int ATTACKER_WON = 1, DEFENDER_WON = 2;
	if(!endRound()) // the round has already ended: both fighters died
		return;
	const auto lifeOf = [](int64_t id) {
		const Obj *fighter = the<Scene>().findObj(ObjId(id));
		return int(fighter ? fighter->attr.hp : 0);
	};
	writeResult(fillPlaceholders("%d,%d,%d,%d,%d", {caseIndex, roundCounter,
													dead.getType() == ObjType::eRole ? ATTACKER_WON : DEFENDER_WON,
													lifeOf(HERO), lifeOf(DEFENDER)}));
	if(++roundCounter > the<SimulatorCfg>().get_arena_test_case(caseIndex)->repeat_times) {
		roundCounter = 1;
		caseIndex++;
	}
	run_one_case();
}
