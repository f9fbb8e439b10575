#include "DrawStage.h"
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "config/Registry.h"
#include "config/tables/ResCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "core/Random.h"
#include "engine/Files.h"
#include "harness/Brawler.h"
#include "scene/Scene.h"

namespace {
constexpr double FRAME = 1 / 30.0;

// Thirty heroes against thirty bandits who never fall, without a window: what a battle host or a simulator does.
struct Melee {
	Melee()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/", SOURCE_ROOT "/res/armature/"});
		the<ResCfg>().load();
		the<SkillCfg>().load();
		the<StateMutexCfg>().load();
		the<Registry>().load();
		the<GameRandom>().seed(1);
		scene.areas.current = Rect{0, 0, 1600, 300};
		for(int i = 0; i < 60; i++)
			addFighter(i % 2 ? ObjType::eMonster : ObjType::eRole, i % 2 ? 42000001 : 1 + i % 6, i % 2 ? 21001 : 30100);
	}

	void addFighter(ObjType::Value type, int resId, int skillId)
	{
		the<ArmCache>().addResourceId(resId);
		const auto made = std::make_shared<Obj>(resId, type);
		made->attr.hp = made->attr.hpLim = 1e12;
		made->attr.total_attack = 100;
		made->mSpeed = 200;
		made->setPosition(the<GameRandom>().upTo(1600), the<GameRandom>().upTo(300));
		made->loadAnimate();
		scene.objJoinScene(made);
		made->brain = std::make_unique<Brawler>(*made, std::vector{the<SkillCfg>().getSkillMoveLevel(skillId, 1, 1)});
	}

	void step()
	{
		the<GameClock>().tick(FRAME);
		scene.step(FRAME);
	}

	Runtime run;
	Scene scene;
};

void fightSixtyUnseen(benchmark::State &state)
{
	Melee melee;
	int blows = 0;
	const auto hear = melee.scene.events.connect([&](auto &) { blows++; });
	for(auto _ : state)
		melee.step();
	state.counters["blows a second"] = blows / (state.iterations() * FRAME);
	state.counters["times real time"] = benchmark::Counter(state.iterations() * FRAME, benchmark::Counter::kIsRate);
}
BENCHMARK(fightSixtyUnseen)->Unit(benchmark::kMicrosecond);
}
