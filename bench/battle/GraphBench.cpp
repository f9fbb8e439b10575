/*
 * Measures the display of a battle without its rules: scripted actions make sixty figures walk,
 * get hit and replay effects. Battle builds the stage and ticks it until the figures have loaded.
 * One benchmark then times only ticks, the other only the drawing of the stage, which stands still
 * meanwhile.
 */
#include "DrawStage.h"
#include "battle/show/SceneEffect.h"
#include "battle/show/SkillEffect.h"
#include "config/tables/ResCfg.h"
#include "engine/Action.h"
#include "engine/Files.h"

namespace {
constexpr double FRAME = 1 / 60.0;

// A full battle: sixty fighters with names and a ring at their feet walk back and forth, attack, and are constantly
// hit.
struct Battle {
	Battle()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<ResCfg>().load();
		the<Theatre>().showStage(std::make_shared<Stage>());
		for(int i = 0; i < 60; i++)
			addFighter(i);
		for(int i = 0; i < 600; i++) // until all have loaded, one after another
			the<Theatre>().tick(FRAME);
	}

	void addFighter(int number)
	{
		constexpr int KINDS[] = {1, 2, 3, 4, 5, 6, 42000001, 42000002, 42000004, 42000005};
		auto &fighter = the<Theatre>().stage()->addNew<Graph>(KINDS[number % 10]);
		// Ten fighters to a row: number 37 stands at x = 100 + 7 * 80 = 660, y = 50 + 3 * 60 =
		// 230.
		fighter.setPosition(100 + number % 10 * 80, 50 + number / 10 * 60);
		fighter.setName("影" + std::to_string(number));
		fighter.loadAnimate();
		fighter.runAnimation(number % 3 ? "run" : "stand");
		if(number % 2)
			fighter.turnLeft();
		fighter.run(forever(sequence(moveBy(1, {60, 0}), moveBy(1, {-60, 0}))));
		fighter.onAnimationEnd = [&fighter](auto &) { fighter.runAnimation("stand"); };
		// The waits range from 1 to 1.6 s, which spreads the hits over many frames.
		fighter.run(forever(sequence(wait(1 + number % 7 * 0.1), call([&fighter] { fighter.runAnimation("hit1"); }))));
		fighter.add(SceneEffect::create(54, {.removes = false}), -1);
		const auto hit = SkillEffect::create(30100, {.movement = 1});
		// Captures a raw pointer, since an owning one inside the effect's own handler would keep
		// the effect alive forever.
		hit->onAnimationEnd = [hit = hit.get()](auto &) { hit->replay(1); };
		fighter.add(hit, 1);
	}

	Runtime run;
};

void updateSixtyFighters(benchmark::State &state)
{
	Battle battle;
	for(auto _ : state)
		the<Theatre>().tick(FRAME);
}
BENCHMARK(updateSixtyFighters)->Unit(benchmark::kMicrosecond);

void drawSixtyFighters(benchmark::State &state)
{
	Battle battle;
	drawStage(state);
}
BENCHMARK(drawSixtyFighters)->Unit(benchmark::kMicrosecond);
}
