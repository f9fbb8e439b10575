#include "engine/Pixels.h"
#include <benchmark/benchmark.h>

// What entering a scene waits for, many times over: a sheet and a map's strip, at half their size as a small window
// wants them, and whole.
static void loadPicture(benchmark::State &state, const std::string &name)
{
	for(auto _ : state)
		benchmark::DoNotOptimize(loadPixels(SOURCE_ROOT "/res/" + name, [&](int) { return state.range(0) == 2; }));
}
BENCHMARK_CAPTURE(loadPicture, sheet, "ui/common.png")->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(loadPicture, strip, "map/town_near.png")->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);
