/*
 * Builds a small battlefield for pictures: real tables, a backdrop, a scene and a BattleShow that
 * displays it. Tests add fighters by their ids from the tables, advance everything with runFight,
 * and then draw. The random seed is fixed, so that a fight runs the same way each time.
 */
#pragma once
#include "battle/fighter/Obj.h"
#include "battle/show/ArmCache.h"
#include "battle/show/BattleShow.h"
#include "battle/show/EffectMgr.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/MountCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "core/Random.h"
#include "engine/OffscreenTest.h"
#include "engine/Sprite.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"

// Like FightTest, but with the game's real tables and figures, and with screenshots for people to look at.
class FightPictureTest : public OffscreenTest {
protected:
	FightPictureTest()
	{
		the<ResCfg>().load();
		the<SkillCfg>().load();
		the<StateMutexCfg>().load();
		the<Registry>().load();
		the<MonsterCfg>().load();
		the<MountCfg>().load();
		the<GameRandom>().seed(3);
		for(const char *layer : {"sky", "far", "near"})
			backdrop.addNew<Sprite>(std::string("map/ridge_") + layer + ".png").setAnchor({0, 0});
		scene.show = &show;
	}

	Obj &addFighter(ObjType::Value type, int id, Vec2 at)
	{
		the<ArmCache>().addResourceId(id); // figures have the same ids as their fighters
		const auto made = the<ObjMgr>().create(type, id);
		// Heroes get their values here. The other types keep those that ObjMgr gave them.
		if(type == ObjType::eRole) {
			made->attr.hp = made->attr.hpLim = 1000;
			made->attr.total_attack = 60;
			made->attr.crit = 90000; // every hit is critical
		}
		made->setPosition(at);
		scene.objJoinScene(made);
		return *made;
	}

	void runFight(double seconds)
	{
		// Runs whole frames only: 0.35 s are 21 frames, and less than half a frame is none.
		for(int frames = std::lround(seconds * 60); frames > 0; frames--) {
			the<GameClock>().tick(1.0 / 60);
			scene.step(1.0 / 60);
			// Comes after the step, so that effects requested in this frame can appear in it.
			the<EffectMgr>().update(effects);
			the<Theatre>().tick(1.0 / 60);
		}
	}

	// Members are built in this order, so the backdrop is added to the stage first and the effects
	// last. The show below needs both of its nodes and has to stay after them.
	Node &backdrop = stage().addNew<Node>(), &objects = stage().addNew<Node>();
	Node &effects = stage().addNew<Node>();
	BattleShow show{objects, effects};
	// Declared last and so destroyed first, while the show it points to still exists.
	Scene scene;
};
