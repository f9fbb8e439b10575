#include "app/GameMgr.h"
#include "client/Client.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Input.h"
#include "features/story/StoryMgr.h"
#include "scene/SceneEntry.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>

namespace {
// Enters a barrier and the town by turns, without a window, and measures the CPU time of the loading. A long frame
// would freeze the preload screen.
void enterScene(benchmark::State &state)
{
	constexpr int SCENES[] = {41000201, 40010001};
	constexpr double FRAME = 1 / 30.0;
	const std::string data = std::filesystem::temp_directory_path() / "entry-bench";
	Client client({.package = SOURCE_ROOT, .data = data});
	the<GameCfg>().loadAllTablesAtOnce();
	the<Log>().onConsoleLine = [](const std::string &) {};
	the<GameMgr>().createGame();
	auto &entry = the<SceneEntry>();
	double longest = 0;
	int frames = 0;
	for(auto _ : state) {
		entry.enterScene(SCENES[state.iterations() % 2], {}, [] {});
		for(; !entry.isEnterSceneCompleted(); frames++) {
			const auto start = std::chrono::steady_clock::now();
			client.tick(FRAME);
			if(the<StoryMgr>().isPlayingStory()) { // a tap shows its next line
				the<Input>().touchBegan(1, {500, 300});
				the<Input>().touchEnded(1, {500, 300});
			}
			longest =
				std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
		}
	}
	state.counters["frames each"] = double(frames) / state.iterations();
	state.counters["longest frame, ms"] = longest * 1000;
}
BENCHMARK(enterScene)->Unit(benchmark::kMillisecond);
}
