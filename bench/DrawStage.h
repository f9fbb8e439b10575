#pragma once
#include "engine/Painter.h"
#include "engine/Theatre.h"
#include <benchmark/benchmark.h>

// Draws the current stage in each iteration, up to the filled vertex buffer.
inline void drawStage(benchmark::State &state)
{
	Painter painter;
	for(auto _ : state) {
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
		benchmark::DoNotOptimize(painter.vertices().data());
	}
	state.counters["vertices"] = painter.vertices().size();
	state.counters["batches"] = painter.batches().size();
}
