#include "TownBenchClient.h"
#include "gameserver/Town.h"
#include "hud/Huds.h"
#include "scene/Scene.h"

namespace {
// The town with its HUD. The argument is the number of other players, who walk about.
void townFrame(benchmark::State &state)
{
	TownBenchClient game;
	if(!the<Huds>().at(HudKind::town))
		return state.SkipWithError("the client isn't in the town");
	const int others = state.range(0);
	for(int i = 0; i < others; i++) {
		const auto passer = game.server->createRole("crowd", "路人" + std::to_string(i), 1 + i % 3, 1 + i % 2);
		const int16_t x = 200 + i * 25, y = 90 + i % 8 * 10;
		enterScene(*passer, TOWN, x, y);
		walk(*passer, x, y, i % 2 ? 60 : -60, 0);
	}
	game.run(3);
	game.measure(state);
	state.counters["others"] = the<Scene>().findObjsByType(ObjType::eRole).size();
}
BENCHMARK(townFrame)->Arg(0)->Arg(50)->Iterations(1200)->Unit(benchmark::kMillisecond);
}
