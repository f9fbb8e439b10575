/*
 * Runs a set number of rounds between two groups of generals and writes one result line per round.
 * A round enters an empty scene, creates the generals with their brains stopped, and starts all
 * brains together later. Deaths arrive through an event that lowers the count of living generals
 * in a group. The group that reaches zero first loses, and its last death writes the result and
 * starts the next round or ends the run.
 */
#include "harness/G3v3Simulator.h"
#include "config/tables/SimulatorCfg.h"
#include "core/Format.h"
#include "core/Log.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/Allies.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"

namespace {
constexpr int GENERALS_PER_GROUP = 3;

// The preferred targets of each general, by row of the table. The first one alive is attacked.
constexpr int PREFERRED_TARGETS[][GENERALS_PER_GROUP] = {{4, 5, 6}, {5, 4, 6}, {6, 5, 4},
														 {1, 2, 3}, {2, 3, 1}, {3, 2, 1}};

int getGroup(int row)
{
	return row <= GENERALS_PER_GROUP ? 1 : 2;
}

// The first group stands on the left, and the second on the right.
Vec2 getStartPosition(int row)
{
	// Row 2 is place 2 on the left, at x = 200 and y = 160. Row 5 is also place 2, but on the
	// right, at x = 850 - 100 = 750 with the same y.
	const bool isOnLeft = getGroup(row) == 1;
	const float placeInGroup = isOnLeft ? row : row - GENERALS_PER_GROUP; // from 1
	const float x = isOnLeft ? 100 + 50 * placeInGroup : 850 - 50 * placeInGroup;
	return {x, 80 * placeInGroup};
}

std::shared_ptr<Monster> createAlly(int id, const GeneralSimRow &row)
{
	constexpr int SKILL_LEVEL = 2;
	const auto ally = createAssistNPC(getStartPosition(id), row.monId, {.follows = false});
	if(!ally)
		return nullptr;
	ally->actArea = the<Scene>().areas.current;
	if(row.active_skill > 0) {
		ally->setSpecialSkillInfo(row.active_skill, SKILL_LEVEL);
		ally->specialSkillAI = true;
	}
	return ally;
}

std::shared_ptr<Monster> createEnemy(int id, const GeneralSimRow &row)
{
	const auto enemy = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, row.monId));
	if(!enemy)
		return nullptr;
	enemy->setPosition(getStartPosition(id));
	enemy->actArea = the<Scene>().areas.current;
	enemy->initSceneConfig();
	enemy->turnLeft();
	return enemy;
}
}

std::shared_ptr<Stage> G3v3Simulator::start()
{
	beginSimulation("g3v3", "");
	// readParameters() returns two numbers even for an empty setting, so the index is valid. A
	// value of 0 still gives one round, because the counter is first compared after a round.
	repeat_times = readParameters()[0];
	deaths = the<Event>().Register(ON_MONSTER_REAL_DEATH, [this](const Monster &general) { onGeneralDied(general); });
	run_one_round();
	return nullptr;
}

void G3v3Simulator::run_one_round()
{
	replaceHero("主角", {.career = Career::eSpear, .lv = 1, .attr = {.hp = 100, .hpLim = 100}});
	startRound(SIMULATOR_NO_MAINROLE_SCENE_ID);
	// Both delays count from startRound(), which enters the scene after one second. The generals
	// therefore appear in the new scene and stand still for two seconds before the fight.
	delayCallWithinRound(UNTIL_JOINED, [this] { createFighters(); });
	delayCallWithinRound(UNTIL_FIGHT, [this] { startFight(); });
}

void G3v3Simulator::createFighters()
{
	if(MainRole *hero = the<Scene>().hero()) // only the generals fight
		the<Scene>().objLeaveScene(*hero);
	generals.clear();
	// Groups are numbered 1 and 2 and used directly as indexes, so element 0 stays unused.
	alive[1] = alive[2] = 0;
	for(auto &[id, row] : the<SimulatorCfg>().get_general_sim_data()) {
		const int group = getGroup(id);
		const auto general = group == 1 ? createAlly(id, row) : createEnemy(id, row);
		if(!general) {
			ccwarn("general %d: there is no monster %d", id, row.monId);
			continue;
		}

		general->setName(fillPlaceholders("role%d", {id}), Color::WHITE);
		general->attr = row.general.attr;
		the<Scene>().objJoinScene(general);
		general->brain->stop(); // until startFight
		if(group == 2) {
			the<MapLayer>().waves.incMonsterCountInCurArea(); // otherwise the battle would end when the first monster dies
			attachHPBar(*general);
		}
		// The instance id is kept instead of a pointer, since a general may have left the scene by
		// the time it is looked up again.
		generals[id] = general->getInstID();
		alive[group]++;
	}

	// With an empty group, no death could complete the round properly. Ending it here also cancels
	// the pending startFight().
	if(!alive[1] || !alive[2]) {
		ccerr("base_general_simulator: each group needs at least one general");
		endRound();
		showEndAlert();
	}
}

void G3v3Simulator::startFight()
{
	for(auto &[id, instId] : generals) {
		auto *general = dynamic_cast<Monster *>(the<Scene>().findObj(instId));
		if(!general)
			continue;
		// Rows count from 1 and the array from 0. Generals in rows above 6 have no entry and start
		// without preferred targets.
		const bool hasPreferredTargets = id >= 1 && id <= int(std::size(PREFERRED_TARGETS));
		if(hasPreferredTargets)
			for(int targetId : PREFERRED_TARGETS[id - 1]) {
				if(!generals.contains(targetId))
					break;
				general->targetPriorityTbl.push_back(generals[targetId]);
			}
		general->brain->start();
	}
}

void G3v3Simulator::onGeneralDied(const Monster &general)
{
	const int group = general.getType() == ObjType::eMonster ? 2 : 1; // the first group are allies of the hero
	const int otherGroup = 3 - group;
	alive[group]--;
	// endRound() is true only for the first group to be wiped out. If the other group's last
	// general dies afterwards, no second result is written.
	if(alive[group] == 0 && endRound())
		handleOneRoundEnd(otherGroup);
}

void G3v3Simulator::handleOneRoundEnd(int winner)
{
	std::string line = fillPlaceholders("第%d轮：%d组胜", {roundCounter, winner});
	for(auto &[id, instId] : generals) {
		const Obj *general = the<Scene>().findObj(instId);
		// A general that is no longer in the scene counts as dead, like one without hit points.
		const bool isAlive = general && general->attr.hp > 0;
		line += fillPlaceholders(", 名将%d:", {id});
		line += isAlive ? fillPlaceholders("血量%s", {general->attr.hp}) : "dead";
	}
	writeResult(line);

	roundCounter++;
	// With repeat_times 3, the counter is 4 after the third round, and the run ends.
	if(roundCounter > repeat_times)
		showEndAlert();
	else
		run_one_round();
}
