#include "harness/G3v3Simulator.h"
#include "config/tables/SimulatorCfg.h"
#include "core/Format.h"
#include "core/Log.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"

namespace {
constexpr int OF_A_GROUP = 3, SKILL_LEVEL = 2;

// The preferred targets of each general, by row of the table. The first one alive is attacked.
constexpr int PREFERRED[][OF_A_GROUP] = {{4, 5, 6}, {5, 4, 6}, {6, 5, 4}, {1, 2, 3}, {2, 3, 1}, {3, 2, 1}};

int groupOf(int row)
{
	return row <= OF_A_GROUP ? 1 : 2;
}

Vec2 placeOf(int row)
{
	const float n = groupOf(row) == 1 ? row : row - OF_A_GROUP;
	return {groupOf(row) == 1 ? 100 + 50 * n : 850 - 50 * n, 80 * n};
}

std::shared_ptr<Monster> make(int id, const GeneralSimRow &row)
{
	if(groupOf(id) == 1) {
		const auto ally = the<MapLayer>().createAssistNPC(placeOf(id), row.monId, {.follows = false});
		if(!ally)
			return nullptr;
		ally->actArea = the<Scene>().areas.current;
		if(row.active_skill > 0) {
			ally->setSpecialSkillInfo(row.active_skill, SKILL_LEVEL);
			ally->specialSkillAI = true;
		}
		return ally;
	}
	const auto monster = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, row.monId));
	if(monster) {
		monster->setPosition(placeOf(id));
		monster->actArea = the<Scene>().areas.current;
		monster->initSceneConfig();
		monster->turnLeft();
	}
	return monster;
}
}

std::shared_ptr<Stage> G3v3Simulator::start()
{
	beginSimulation("g3v3", "");
	repeat_times = readParameters()[0];
	deaths = the<Event>().Register(ON_MONSTER_REAL_DEATH, [this](const Monster &general) { onGeneralDied(general); });
	run_one_round();
	return nullptr;
}

void G3v3Simulator::run_one_round()
{
	replaceHero("主角", {.career = Career::eSpear, .lv = 1, .attr = {.hp = 100, .hpLim = 100}});
	startRound(SIMULATOR_NO_MAINROLE_SCENE_ID);
	delayCallWithinRound(UNTIL_JOINED, [this] { createFighters(); });
	delayCallWithinRound(UNTIL_FIGHT, [this] { startFight(); });
}

void G3v3Simulator::createFighters()
{
	if(MainRole *hero = the<Scene>().hero()) // only the generals fight
		the<Scene>().objLeaveScene(*hero);
	generals.clear();
	alive[1] = alive[2] = 0;
	for(auto &[id, row] : the<SimulatorCfg>().get_general_sim_data()) {
		const auto general = make(id, row);
		if(!general) {
			ccwarn("general %d: there is no monster %d", id, row.monId);
			continue;
		}
		general->setName(fillPlaceholders("role%d", {id}), Color::WHITE);
		general->attr = row.general.attr;
		the<Scene>().objJoinScene(general);
		general->brain->stop();
		if(groupOf(id) == 2) {
			the<MapLayer>().incMonsterCountInCurArea(); // otherwise the battle would end when the first monster dies
			attachHPBar(*general);
		}
		generals[id] = general->getInstID();
		alive[groupOf(id)]++;
	}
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
		if(id >= 1 && id <= int(std::size(PREFERRED)))
			for(int other : PREFERRED[id - 1]) {
				if(!generals.contains(other))
					break;
				general->targetPriorityTbl.push_back(generals[other]);
			}
		general->brain->start();
	}
}

void G3v3Simulator::onGeneralDied(const Monster &general)
{
	const int group = general.getType() == ObjType::eMonster ? 2 : 1;
	if(--alive[group] == 0 && endRound())
		handleOneRoundEnd(3 - group);
}

void G3v3Simulator::handleOneRoundEnd(int winner)
{
	std::string line = fillPlaceholders("第%d轮：%d组胜", {roundCounter, winner});
	for(auto &[id, instId] : generals) {
		const Obj *general = the<Scene>().findObj(instId);
		const bool lives = general && general->attr.hp > 0;
		line += fillPlaceholders(", 名将%d:", {id}) + (lives ? fillPlaceholders("血量%s", {general->attr.hp}) : "dead");
	}
	writeResult(line);
	if(++roundCounter > repeat_times)
		showEndAlert();
	else
		run_one_round();
}
