#pragma once
#include "battle/FigureTest.h"
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/StateMutexCfg.h"
#include "core/Random.h"
#include "engine/Files.h"
#include "scene/Scene.h"

// A fight without a window, with its own scene and a fixed random seed. Movements of the fighters have fixed lengths,
// and tests describe skills by the columns of skillEffect.ini.
//
//	auto &hero = addFighter(ObjType::eRole, 100), &bandit = addFighter(ObjType::eMonster, 160);
//	hero.launchSkillMove(makeSkillMove({{.actType = aWGAttack, .actValue1 = "4", .actValue2 = "1.5"}}));
//	run(0.5);
class FightTest : public FigureTest {
protected:
	// No dodging, blocking or critical hits: a hit costs 1000 - 400 = 600 health, plus or minus 10%.
	static BattleAttr plainAttributes(double hp = 10000)
	{
		BattleAttr attr;
		attr.hp = attr.hpLim = hp;
		attr.total_attack = 1000;
		attr.total_defence = 400;
		attr.tenacity = attr.accuracy = 500;
		return attr;
	}

	FightTest()
	{
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
		the<StateMutexCfg>().load();
		the<GameRandom>().seed(1);
		addFigureResource(BODY, {{"stand", 0},
								 {"run", 0},
								 {"hurt", 0.2},
								 {"hurtToStand", 0.1},
								 {"collapse", 0.5},
								 {"lay", 0},
								 {"recover", 0.4},
								 {"hurtFloat", 0},
								 {"hurtFall", 0},
								 {"hurtLand", 0.3},
								 {"hit1", 0.5},
								 {"jumpUp", 0},
								 {"jumpDown", 0}});
	}

	Obj &addFighter(ObjType::Value type, Vec2 at, const BattleAttr &attr = plainAttributes())
	{
		const auto fighter = std::make_shared<Obj>(BODY, type);
		fighter->mSpeed = 200;
		return addToScene(fighter, at, attr);
	}
	template <class T>
	T &addToScene(const std::shared_ptr<T> &fighter, Vec2 at, const BattleAttr &attr = plainAttributes())
	{
		the<ArmCache>().addResourceId(BODY); // preloads the figure, so that it is available at once
		fighter->attr = attr;
		fighter->setPosition(at);
		fighter->loadAnimate();
		scene.objJoinScene(fighter);
		return *fighter;
	}

	struct Effect {
		int actType;
		std::string actValue1 = "0", actValue2 = "0", filters = "A,F";
		double time = 0;
	};
	// Makes a move of 0.5 s whose effects reach 200 units ahead.
	const SkillMoveLevelRow &makeSkillMove(const std::vector<Effect> &effects)
	{
		files.write("ini/skill.ini", "[1]\nname=1\n");
		files.write("ini/skillLevel.ini", "[1]\nskillId=1\nlevel=1\n");
		files.write("ini/skillMoves.ini", "[1]\nskillId=1\nstep=1\n");
		files.write("ini/skillMovesLevel.ini",
					"[1]\nmoveId=1\nlevel=1\nactionIndex=1\nprepareTime=1\ngivenOCTime=0.3\n");

		std::string effectRows;
		int order = 0;
		for(const Effect &effect : effects) {
			order++;
			effectRows += iniRow(order, {{"moveLevelId", "1"},
										 {"actType", std::to_string(effect.actType)},
										 {"actValue1", effect.actValue1},
										 {"actValue2", effect.actValue2},
										 {"time", std::to_string(effect.time)},
										 {"targetFilters", effect.filters},
										 {"rangeLeft", "0"},
										 {"rangeRight", "200"},
										 {"rangeBottom", "0"},
										 {"rangeTop", "100"}});
		}
		files.write("ini/skillEffect.ini", effectRows);
		the<SkillCfg>().load();
		return *the<SkillCfg>().getSkillMoveLevelById(1);
	}

	// Advances the fight frame by frame, without drawing.
	void run(double seconds, double frameSeconds = 1 / 30.0)
	{
		for(int frames = std::lround(seconds / frameSeconds); frames > 0; frames--) {
			the<GameClock>().tick(frameSeconds);
			scene.step(frameSeconds);
		}
	}

	static constexpr int BODY = 1;
	Scene scene;
};
