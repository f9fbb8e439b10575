#include "DrawStage.h"
#include "app/GameMgr.h"
#include "client/Client.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/WallClock.h"
#include "features/role/RoleController.h"
#include "gameserver/InMemory.h"
#include "gameserver/Town.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/Scene.h"
#include <chrono>
#include <filesystem>

namespace {
constexpr double FRAME = 1 / 60.0;

double millisecondsOf(const std::function<void()> &what)
{
	const auto start = std::chrono::steady_clock::now();
	what();
	return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// The town with its HUD and so many other players who walk about: the processor's share of a frame.
void townFrame(benchmark::State &state)
{
	std::shared_ptr<GameServer> server;
	Client client({.package = SOURCE_ROOT,
				   .data = std::filesystem::temp_directory_path() / "town-bench",
				   .settings = {{"traffic_key_suffix", "123456789012"}},
				   .frame = {1136, 640},
				   .prepare = [&] {
					   server = startGameServer();
					   the<WallClock>().set(1700000000);
					   the<Log>().capture = [](const std::string &) {};
				   }});
	const auto run = [&](double seconds) {
		for(double passed = 0; passed < seconds; passed += FRAME) {
			the<WallClock>().advance(FRAME);
			client.tick(FRAME);
		}
	};
	the<GameCfg>().loadConfigFiles({}, {});
	the<GameMgr>().gotoLoginScene();
	the<RoleController>().setRoleID(server->makeRole("bench", "灯影", 1, 1)->id);
	logInWhenConnected("bench", "灯影");
	the<GameSocket>().connect();
	run(30);
	if(!the<Huds>().at(HudKind::town))
		return state.SkipWithError("the client isn't in the town");
	const int others = state.range(0);
	for(int i = 0; i < others; i++) {
		const auto passer = server->makeRole("crowd", "路人" + std::to_string(i), 1 + i % 3, 1 + i % 2);
		const int16_t x = 200 + i * 25, y = 90 + i % 8 * 10;
		enterScene(*passer, TOWN, x, y);
		walk(*passer, x, y, i % 2 ? 60 : -60, 0);
	}
	run(3);
	Painter painter;
	const auto draw = [&] {
		painter.begin(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
	};
	draw(); // the first one reads pictures
	double update = 0, submission = 0, longest = 0;
	for(auto _ : state) {
		const double its = millisecondsOf([&] { client.tick(FRAME); });
		const double drawn = millisecondsOf(draw);
		update += its;
		submission += drawn;
		longest = std::max(longest, its + drawn);
	}
	state.counters["others"] = the<Scene>().findObjsByType(ObjType::eRole).size();
	state.counters["update, ms"] = update / state.iterations();
	state.counters["submission, ms"] = submission / state.iterations();
	state.counters["longest, ms"] = longest;
	state.counters["vertices"] = painter.vertices().size();
	state.counters["draw calls"] = painter.batches().size();
	server.reset(); // it talks to this run
}
BENCHMARK(townFrame)->Arg(0)->Arg(50)->Iterations(1200)->Unit(benchmark::kMillisecond);
}
