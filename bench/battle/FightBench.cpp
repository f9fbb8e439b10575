/*
 * Measures the cost of a fight of sixty, once as bare simulation and once as a player sees it.
 * Melee loads the tables, seeds the random numbers and fills the scene; its step moves the clock
 * and then the scene by the same time. The second benchmark attaches a show to the scene and adds
 * depth sorting, effects and drawing to each step. The show has to be attached before the fighters
 * join and detached before it is destroyed.
 */
#include "DrawStage.h"
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "battle/show/BattleShow.h"
#include "battle/show/EffectMgr.h"
#include "config/Registry.h"
#include "config/tables/ResCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "core/Random.h"
#include "engine/Files.h"
#include "harness/Brawler.h"
#include "scene/Scene.h"

namespace {
constexpr double FRAME = 1 / 30.0, SCREEN_FRAME = 1 / 60.0;

// Thirty heroes fight thirty bandits without a window, as on a battle host or in a simulator. Nobody can be defeated.
struct Melee {
	explicit Melee(float width = 1600)
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/", SOURCE_ROOT "/res/armature/"});
		the<ResCfg>().load();
		the<SkillCfg>().load();
		the<StateMutexCfg>().load();
		the<Registry>().load();
		the<GameRandom>().seed(1);
		scene.areas.current = Rect{0, 0, width, 300};
	}

	void addFighters()
	{
		for(int i = 0; i < 30; i++) {
			// The product is taken before the remainder, so the heroes alternate between resources
			// 1, 3 and 5: i = 2 gives 1 + 4 % 6 = 5, and i = 3 gives 1 + 6 % 6 = 1 again.
			addFighter(ObjType::eRole, 1 + 2 * i % 6, 30100);
			addFighter(ObjType::eMonster, 42000001, 21001);
		}
	}

	void addFighter(ObjType::Value type, int resId, int skillId)
	{
		the<ArmCache>().addResourceId(resId);
		const auto fighter = std::make_shared<Obj>(resId, type);
		fighter->attr.hp = fighter->attr.hpLim = 1e12;
		fighter->attr.total_attack = 100;
		fighter->mSpeed = 200;
		fighter->setPosition(the<GameRandom>().fromOneTo(scene.areas.current->width), the<GameRandom>().fromOneTo(300));
		fighter->loadAnimate();
		scene.objJoinScene(fighter);
		fighter->brain =
			std::make_unique<Brawler>(*fighter, std::vector{the<SkillCfg>().getSkillMoveLevel(skillId, 1, 1)});
	}

	void step(double dt = FRAME)
	{
		the<GameClock>().tick(dt);
		scene.step(dt);
	}

	// Declared before the scene, so it is created first and destroyed last.
	Runtime run;
	Scene scene;
};

void fightSixtyUnseen(benchmark::State &state)
{
	Melee melee;
	melee.addFighters();
	int events = 0;
	const auto subscription = melee.scene.events.connect([&](auto &) { events++; });
	for(auto _ : state)
		melee.step();
	// Divides by simulated time: 300 iterations at 1/30 s count as 10 seconds, however fast they
	// ran.
	state.counters["blows a second"] = events / (state.iterations() * FRAME);
	state.counters["times real time"] = benchmark::Counter(state.iterations() * FRAME, benchmark::Counter::kIsRate);
}
BENCHMARK(fightSixtyUnseen)->Unit(benchmark::kMicrosecond);

// The same fight on one screen, as a player sees it: with animations, damage numbers, effects and drawing, up to the
// filled vertex buffer. At 60 frames a second, each may take 16,667 µs.
void showSixtyFighting(benchmark::State &state)
{
	Melee melee(1136);
	auto stage = std::make_shared<Stage>();
	Node &objects = stage->addNew<Node>(), &effects = stage->addNew<Node>();
	BattleShow show(objects, effects, stage.get());
	melee.scene.show = &show;
	the<Theatre>().showStage(stage);
	melee.addFighters();

	Painter painter;
	const auto frame = [&] {
		melee.step(SCREEN_FRAME);
		show.sortObjectsByDepth(melee.scene, false);
		the<EffectMgr>().update(effects);
		the<Theatre>().tick(SCREEN_FRAME);
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
	};
	// Ten simulated seconds pass before the measurement, so the timed frames show a fight in full
	// swing and not its start.
	for(int i = 0; i < 600; i++)
		frame();

	size_t batches = 0, shownEffects = 0;
	for(auto _ : state) {
		frame();
		batches += painter.batches().size();
		shownEffects += effects.children().size();
	}
	state.counters["draw calls"] = double(batches) / state.iterations();
	state.counters["numbers and effects"] = double(shownEffects) / state.iterations();
	// The show is declared after the melee and so destroyed first. Without this line, the scene
	// would keep a dangling pointer to it.
	melee.scene.show = nullptr;
}
BENCHMARK(showSixtyFighting)->Unit(benchmark::kMicrosecond);
}
