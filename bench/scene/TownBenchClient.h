/*
 * Runs a complete client and its server in one thread of control and times the frames. The
 * constructor starts the server while the client is prepared, creates a role, logs in and lets the
 * game run until it has settled. After that, run passes simulated time without drawing, and
 * measure times the update and the drawing of each frame separately.
 */
#pragma once
#include "DrawStage.h"
#include "app/GameMgr.h"
#include "client/Client.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/WallClock.h"
#include "features/role/RoleController.h"
#include "gameserver/InMemory.h"
#include "gameserver/Strength.h"
#include "net/GameSocket.h"
#include <chrono>
#include <filesystem>

// The whole client in town, with a server in the same process. Measures the CPU time of its frames.
class TownBenchClient {
public:
	explicit TownBenchClient(int level = 1)
		: client({.package = SOURCE_ROOT,
				  .data = std::filesystem::temp_directory_path() / "played-bench",
				  .settings = {{"traffic_key_suffix", "123456789012"}},
				  .frame = {1136, 640},
				  .prepare = [&] {
					  server = startGameServer();
					  the<WallClock>().setTime(1700000000);
					  the<Log>().onConsoleLine = [](const std::string &) {};
				  }})
	{
		the<GameCfg>().loadAllTablesAtOnce();
		the<GameMgr>().gotoLoginScene();
		const auto player = server->createRole("bench", "灯影", 1, 1);
		// The level is set first, so that the recalculated attributes belong to it, and both are
		// done before the role logs in.
		player->role.ga.lv = level;
		recalculateAttributes(*player);
		the<RoleController>().setRoleID(player->id);
		logInWhenConnected("bench", "灯影");
		the<GameSocket>().connect();
		// Thirty simulated seconds, about 1,800 frames, for connecting, logging in and entering
		// the scene. They pass as fast as the machine can compute them.
		run(30);
	}
	~TownBenchClient() { server.reset(); } // before the client, whose runtime it uses

	void run(double seconds)
	{
		for(double passed = 0; passed < seconds; passed += FRAME)
			step();
	}

	void measure(benchmark::State &state)
	{
		draw(); // the first frame loads textures
		double update = 0, submission = 0, longest = 0;
		for(auto _ : state) {
			const double updateTime = measureMilliseconds([this] { step(); });
			const double drawTime = measureMilliseconds([this] { draw(); });
			update += updateTime;
			submission += drawTime;
			// Compares whole frames: an update of 4 ms and a drawing of 3 ms count as 7.
			longest = std::max(longest, updateTime + drawTime);
		}
		state.counters["update, ms"] = update / state.iterations();
		state.counters["submission, ms"] = submission / state.iterations();
		state.counters["longest, ms"] = longest;
		state.counters["vertices"] = painter.vertices().size();
		state.counters["draw calls"] = painter.batches().size();
	}

	// Declared before the client, whose prepare callback assigns it. If it were declared after,
	// its own initialization would follow and could discard the started server.
	std::shared_ptr<GameServer> server;

private:
	static constexpr double FRAME = 1 / 60.0;

	static double measureMilliseconds(const std::function<void()> &callback)
	{
		const auto start = std::chrono::steady_clock::now();
		callback();
		return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
	}

	void step()
	{
		// The wall clock moves by the same step as the client, so both stay in simulated time.
		the<WallClock>().advance(FRAME);
		client.tick(FRAME);
	}

	void draw()
	{
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
	}

	Client client;
	Painter painter;
};
