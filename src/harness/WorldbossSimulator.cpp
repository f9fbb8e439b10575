/*
 * Lets roles fight a boss for several rounds and writes the damage of each role per round. start
 * reads the parameters and listens for hits, which add up in hurt_result. Each round schedules the
 * fighters' arrival, the start of the fight and the end; the end writes the sums and begins the
 * next round or shows the final alert.
 */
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
constexpr int64_t HERO_ID = 100000, FIRST_ROLE_ID = 100001, BOSS_ID = 5000099; // ids of the fighters in the scene
constexpr int BOSS_TABLE_ID = 42000901; // the boss's row in the monster table
constexpr double BOSS_LIFE = 1e9; // practically unlimited
constexpr Vec2 BOSS_POSITION{400, 200}, ROLES_POSITION{850, 200};

// The values of the hero, who only watches the fight.
CaseFighter getHeroValues()
{
	return {.career = Career::eSpear, .lv = 40, .attr = {.hp = 100, .hpLim = 100, .force = 100, .forceLim = 100}};
}

// The role that caused the damage, directly or by a bullet. Empty for the hero.
ObjId getAttackingRoleId(const Obj &attacker)
{
	if(attacker.getType() == ObjType::eRole)
		return attacker.getInstID();
	if(attacker.side.ownerType == ObjType::eRole)
		return attacker.side.owner;
	return {};
}
}

std::shared_ptr<Stage> WorldbossSimulator::start()
{
	beginSimulation("worldboss", "Round,RoleId,Hurt");

	const std::vector<int> parameters = readParameters();
	repeat_times = parameters[0];
	round_duration = parameters[1];
	// A round that isn't longer than this would be over before the fight starts.
	if(round_duration <= UNTIL_FIGHT) {
		ccerr("simulator_parameter: rounds;seconds, more than %d of them", int(UNTIL_FIGHT));
		showEndAlert();
		return nullptr;
	}

	hits = the<Event>().Register(OBJ_BE_ATTACKED, [this](const Obj &attacker, const Obj &target, double damage) {
		const ObjId roleId = getAttackingRoleId(attacker);
		// Hits without a role behind them and hits on anything but monsters don't count. A role's
		// sum begins with its first hit, so a role without hits gets no line in the result.
		if(roleId && target.getType() == ObjType::eMonster)
			hurt_result[roleId.value()] += damage;
	});
	run_one_round();
	return nullptr;
}

void WorldbossSimulator::run_one_round()
{
	hurt_result.clear();
	replaceHero("主角", getHeroValues(), HERO_ID);
	startRound(SIMULATOR_SCENE_ID);

	// All three delays count from here, not from one another.
	delayCallWithinRound(round_duration, [this] { handleOneRoundEnd(); });
	delayCallWithinRound(UNTIL_JOINED, [this] { createFighters(); });
	delayCallWithinRound(UNTIL_FIGHT, [this] { startFight(); });
}

void WorldbossSimulator::createFighters()
{
	const auto boss = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, BOSS_TABLE_ID));
	// The fixed id lets startFight find the boss again.
	boss->setInstID(ObjId(BOSS_ID));
	boss->setPosition(BOSS_POSITION);
	boss->actArea = the<Scene>().areas.current;
	boss->initSceneConfig();
	boss->attr.hp = boss->attr.hpLim = BOSS_LIFE;
	the<Scene>().objJoinScene(boss);
	boss->brain->stop(); // until startFight

	MainRole &hero = *the<Game>().getMainRole();
	hero.side.camp = boss->side.camp = 1; // so that the boss doesn't attack the hero
	attachHPBar(hero);

	for(auto &[id, row] : the<SimulatorCfg>().get_all_worldboss_roles())
		addRoleToScene(FIRST_ROLE_ID + id, fillPlaceholders("user_%d", {id}), row.role, ROLES_POSITION);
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
	// The config's id is restored and the fraction dropped: in round 1, role 100004 with 2500.7
	// damage gives "1,3,2500".
	for(auto &[roleId, damage] : hurt_result)
		writeResult(fillPlaceholders("%d,%d,%d", {roundCounter, roleId - FIRST_ROLE_ID, int64_t(damage)}));

	roundCounter++;
	// With repeat_times 3, the alert comes when the counter reaches 4.
	if(roundCounter > repeat_times)
		showEndAlert();
	else
		run_one_round();
}
