/*
 * Measures whole client frames during a fight against the world boss, using the town client's
 * login and timing. The calendar is opened before the controller enters, and the benchmark gives
 * up if no monster has appeared after 25 simulated seconds.
 */
#include "core/Enums.h"
#include "features/worldboss/WorldBossController.h"
#include "gameserver/Activities.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/TownBenchClient.h"
#include "scene/actors/MainRole.h"

namespace {
// Fifty players fight the world boss. The update includes the battle host, which normally runs in its own process.
void fightWorldBoss(benchmark::State &state)
{
	constexpr int GRADE = 45;
	TownBenchClient game(GRADE);
	the<ActivityCalendar>().allOpen = true;
	the<WorldBossController>().enter(GRADE);
	game.run(25);
	if(the<Scene>().findObjsByType(ObjType::eMonster).empty())
		return state.SkipWithError("there is no boss");
	the<Game>().getMainRole()->AIStart();
	game.run(2);
	int skills = 0;
	// Subscribes after the two seconds of warm-up, so only skills launched in the measured frames
	// count.
	const auto subscription = the<GameSocket>().subscribeTo<SkillMoveLaunched>([&](auto &) { skills++; });
	game.measure(state);
	state.counters["skills"] = skills;
	state.counters["others"] = the<Scene>().findObjsByType(ObjType::eRole).size();
}
BENCHMARK(fightWorldBoss)->Iterations(1200)->Unit(benchmark::kMillisecond);
}
