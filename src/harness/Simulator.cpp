/*
 * Provides what the simulators share: setup, the timing of rounds, fighters made from table
 * values, and the parameters. A subclass calls beginSimulation() once, then startRound() for each
 * round, and schedules its steps with delayCallWithinRound(). endRound() invalidates the steps
 * still pending.
 */
#include "harness/Simulator.h"
#include "battle/BattleEvent.h"
#include "battle/show/LifeBar.h"
#include "config/GameCfg.h"
#include "config/tables/SimulatorCfg.h"
#include "core/Format.h"
#include "core/Scheduler.h"
#include "core/Texts.h"
#include "hud/Huds.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEvents.h"
#include "scene/actors/Role.h"
#include "ui/FloatingMsg.h"
#include "ui/Screens.h"

void Simulator::beginSimulation(const std::string &kind, const std::string &header)
{
	loadTablesAndSheets({"ui/common", "ui/commonnew"});
	the<SimulatorCfg>().load();
	sceneEntered = the<Event>().Register(ON_ENTER_SCENE, [this](int64_t) {
		the<Huds>().nullMode();
		showMsg(title());
	});
	lifeChanged = the<Event>().Register(ON_HP_CHANGE, updateLifeBar);
	// Otherwise the hero would leave the fight after his death. No server would reply, and after a timeout, an alert
	// about it would replace the one at the end of the run.
	the<Screens>().registerScreen("DungeonFailUI", [](auto &) {});
	openResultFile(kind, header);
}

std::string Simulator::title() const
{
	return fillPlaceholders("第%d轮", {roundCounter});
}

void Simulator::startRound(int64_t scene)
{
	constexpr double SECONDS_UNTIL_ENTRY = 1;
	startedRounds++;
	isRoundRunning = true;
	delayCallWithinRound(SECONDS_UNTIL_ENTRY, [scene] { the<SceneController>().enterScene(scene); });
}

void Simulator::delayCallWithinRound(double seconds, const std::function<void()> &callback)
{
	// The flag alone isn't enough, because the next round sets it again. If round 1 ends after 4
	// seconds, its step due at 5 seconds may find round 2 running, but its number 1 no longer
	// matches and it is dropped.
	const auto callInSameRound = [this, callback, round = startedRounds] {
		if(isRoundRunning && round == startedRounds)
			callback();
	};
	the<Scheduler>().delayCall(callInSameRound, seconds);
}

bool Simulator::endRound()
{
	// Returns the old value while clearing the flag, so of several calls in one round only the
	// first gets true.
	return std::exchange(isRoundRunning, false);
}

std::shared_ptr<Role> Simulator::addRoleToScene(int64_t id, const std::string &name, const CaseFighter &values,
												Vec2 position)
{
	DATA_SCENE_USER player{.player_id = ObjId(id), .name = name};
	player.career = values.career;
	player.gender = values.career == Career::eSword ? GenderType::Female : GenderType::Male;
	player.lv = values.lv;
	player.x = position.x;
	player.y = position.y;
	for(auto &skill : readSkills(values))
		the<SkillController>().setOtherRoleSkillInfo(player.player_id, skill.seq, skill);

	const auto role = the<SceneController>().createOtherRole(player);
	role->attr = values.attr;
	the<Scene>().objJoinScene(role);
	attachHPBar(*role);
	return role;
}

std::vector<int> Simulator::readParameters()
{
	std::vector<int> numbers;
	for(auto &part : split(the<GameCfg>().simulator_parameter, ";"))
		numbers.push_back(std::atoi(part.c_str()));
	// Callers can rely on exactly two numbers: "5" gives 5 and 0, while "5;2;9" gives 5 and 2.
	numbers.resize(2);
	return numbers;
}
