#include "engine/Pixels.h"
#include <benchmark/benchmark.h>

// Loads two kinds of pictures that a scene needs many of: a sprite sheet and a strip of a map. Argument 1 loads them at
// full size, 2 at half size, as for a small window.
static void loadPicture(benchmark::State &state, const std::string &name)
{
	for(auto _ : state)
		benchmark::DoNotOptimize(loadPixels(SOURCE_ROOT "/res/" + name, [&](int) { return state.range(0) == 2; }));
}
BENCHMARK_CAPTURE(loadPicture, sheet, "ui/common.png")->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(loadPicture, strip, "map/town_near.png")->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);
