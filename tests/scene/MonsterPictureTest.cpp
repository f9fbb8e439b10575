/*
 * Takes pictures of a boss that starts to rage and of a captive who is beaten, freed and runs
 * away. Monsters come from ObjMgr by their table ids and act through their own brains, while
 * runFight advances the fight between the pictures. The moments are found by polling, as the
 * brains decide when things happen.
 */
#include "battle/FightPictureTest.h"
#include "config/tables/BossAudioCfg.h"
#include "scene/actors/InBattleNPC.h"
#include "scene/actors/Monster.h"
#include "scene/brains/MonsterBrain.h"

// Monsters of the shipped tables with their own brains.
class MonsterPictureTest : public FightPictureTest {
protected:
	MonsterPictureTest() { the<BossAudioCfg>().load(); }

	Monster &addMonster(int id, Vec2 at, SceneConfig config = {})
	{
		const auto made = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, id));
		made->setPosition(at);
		// The monster and the scene get the same area.
		made->actArea = scene.areas.current = Rect{0, 40, 960, 160};
		made->turnLeft();
		made->initSceneConfig(std::move(config));
		scene.objJoinScene(made);
		// The brain starts last, when the monster has its place, its configuration and its scene.
		made->brain->start();
		return *made;
	}
};

TEST_F(MonsterPictureTest, ABossRages)
{
	auto &hero = addFighter(ObjType::eRole, 1, {300, 110});
	// Enough health to survive until the last picture.
	hero.attr.hp = hero.attr.hpLim = 100000;
	auto &boss = addMonster(42000102, {560, 110}, {{"dialogID", "2"}});
	runFight(1.2);
	drawStage();
	savePicture("boss_taunt");
	boss.setHp(1400);
	const auto &brain = static_cast<MonsterBrain &>(*boss.brain);
	// Waits for the rage for at most 40 * 0.1 = 4 s.
	for(int i = 0; i < 40 && !brain.isInRampage(); i++)
		runFight(0.1);
	runFight(0.5);
	drawStage();
	savePicture("boss_rages");
	EXPECT_TRUE(brain.isInRampage());
}

TEST_F(MonsterPictureTest, ACaptiveIsFreed)
{
	auto &hero = addFighter(ObjType::eRole, 1, {760, 110});
	hero.turnLeft();
	auto &guard = addMonster(42000011, {620, 110}, {{"initState", "3"}, {"initStateParam", "42030001,11,12,13,14"}});
	// Searches anew at each call: the captive appears after the guard and may leave again.
	const auto captive = [&] { return scene.findObjsByType(ObjType::eInBattleNPC); };
	for(int i = 0; i < 80 && (captive().empty() || captive()[0]->getState() != ObjState::eHITTED); i++)
		runFight(0.1);
	drawStage();
	savePicture("captive_beaten");
	guard.beAtk({hero, HitType::eNormal, 10});
	runFight(0.3);
	drawStage();
	savePicture("captive_freed");
	runFight(4);
	drawStage();
	savePicture("captive_runs");
	EXPECT_EQ(guard.getTarget(), &hero);
}
