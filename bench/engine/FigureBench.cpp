#include "engine/Armature.h"
#include "engine/Files.h"
#include "engine/Painter.h"
#include "engine/Theatre.h"
#include <benchmark/benchmark.h>

// A full battle: the figures move and are drawn up to the filled vertex buffer. A frame at 60 a second lasts 16.7 ms.
static void sixtyFigures(benchmark::State &state)
{
	Runtime run;
	const std::string root = SOURCE_ROOT "/res/";
	the<Files>().setSearchPaths({root});
	the<Theatre>().showStage(std::make_shared<Stage>());
	for(int i = 0; i < 60; i++) {
		const std::string name = "armature/" + std::to_string(i % 6 + 1);
		the<Armatures>().load(name);
		auto &figure = the<Theatre>().stage()->addNew<Armature>(name);
		figure.setPosition(100 + i % 10 * 80, 50 + i / 10 * 60);
		figure.play(i % 2 ? "run" : "stand");
	}
	Painter painter;
	for(auto _ : state) {
		the<Theatre>().tick(1 / 60.0);
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
		benchmark::DoNotOptimize(painter.vertices().data());
	}
	state.counters["bones"] = the<Armatures>().data("armature/1")->bones.size();
	state.counters["vertices"] = painter.vertices().size();
}
BENCHMARK(sixtyFigures)->Unit(benchmark::kMillisecond);

// Loads the figure of a hero. The game loads one per tick.
static void loadFigure(benchmark::State &state)
{
	Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
	for(auto _ : state) {
		the<Armatures>().load("armature/1");
		the<Armatures>().unloadAll();
	}
}
BENCHMARK(loadFigure)->Unit(benchmark::kMillisecond);
