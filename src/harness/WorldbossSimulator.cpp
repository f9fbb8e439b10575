#include "harness/WorldbossSimulator.h"
#include "battle/BattleEvent.h"
#include "config/tables/SimulatorCfg.h"
#include "core/Format.h"
#include "core/Log.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"

namespace {
constexpr int64_t WATCHER = 100000, FIRST_ROLE = 100001, BOSS_ID = 5000099;
constexpr int BOSS = 42000901;
constexpr double BOSS_LIFE = 1e9;
constexpr Vec2 BOSS_AT{400, 200}, ROLES_AT{850, 200};

// The values of the hero, who only watches the fight.
CaseFighter watcher()
{
	return {.career = Career::eSpear, .lv = 40, .attr = {.hp = 100, .hpLim = 100, .force = 100, .forceLim = 100}};
}

// The role that caused the damage, directly or by a bullet. Empty for the hero.
ObjId roleOf(const Obj &attacker)
{
	if(attacker.getType() == ObjType::eRole)
		return attacker.getInstID();
	return attacker.side.ownerType == ObjType::eRole ? attacker.side.owner : ObjId();
}
}

std::shared_ptr<Stage> WorldbossSimulator::start()
{
	beginSimulation("worldboss", "Round,RoleId,Hurt");
	const auto told = readParameters();
	repeat_times = told[0];
	round_duration = told[1];
	if(round_duration <= UNTIL_FIGHT) {
		ccerr("simulator_parameter: rounds;seconds, more than %d of them", int(UNTIL_FIGHT));
		showEndAlert();
		return nullptr;
	}
	hits = the<Event>().Register(OBJ_BE_ATTACKED, [this](const Obj &by, const Obj &target, double damage) {
		if(const ObjId role = roleOf(by); role && target.getType() == ObjType::eMonster)
			hurt_result[role.value()] += damage;
	});
	run_one_round();
	return nullptr;
}

void WorldbossSimulator::run_one_round()
{
	hurt_result.clear();
	replaceHero("主角", watcher(), WATCHER);
	startRound(SIMULATOR_SCENE_ID);
	delayCallWithinRound(round_duration, [this] { handleOneRoundEnd(); });
	delayCallWithinRound(UNTIL_JOINED, [this] { createFighters(); });
	delayCallWithinRound(UNTIL_FIGHT, [this] { startFight(); });
}

void WorldbossSimulator::createFighters()
{
	const auto boss = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, BOSS));
	boss->setInstID(ObjId(BOSS_ID));
	boss->setPosition(BOSS_AT);
	boss->actArea = the<Scene>().areas.current;
	boss->initSceneConfig();
	boss->attr.hp = boss->attr.hpLim = BOSS_LIFE;
	the<Scene>().objJoinScene(boss);
	boss->brain->stop();
	MainRole &hero = *the<Game>().getMainRole();
	hero.side.camp = boss->side.camp = 1; // so that the boss doesn't attack the hero
	attachHPBar(hero);
	for(auto &[id, row] : the<SimulatorCfg>().get_all_worldboss_roles())
		addRoleToScene(FIRST_ROLE + id, fillPlaceholders("user_%d", {id}), row.role, ROLES_AT);
}

void WorldbossSimulator::startFight()
{
	for(Obj *role : the<Scene>().findObjsByType(ObjType::eRole))
		static_cast<Role *>(role)->AIStart();
	if(Obj *boss = the<Scene>().findObj(ObjId(BOSS_ID)))
		boss->brain->start();
}

void WorldbossSimulator::handleOneRoundEnd()
{
	endRound();
	for(auto &[player, hurt] : hurt_result)
		writeResult(fillPlaceholders("%d,%d,%d", {roundCounter, player - FIRST_ROLE, int64_t(hurt)}));
	if(++roundCounter > repeat_times)
		showEndAlert();
	else
		run_one_round();
}
