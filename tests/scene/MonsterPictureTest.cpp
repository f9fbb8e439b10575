#include "battle/FightPictureTest.h"
#include "config/tables/BossAudioCfg.h"
#include "scene/actors/InBattleNPC.h"
#include "scene/actors/Monster.h"
#include "scene/brains/MonsterBrain.h"

// Monsters of the shipped tables with their own brains.
class MonsterPictureTest : public FightPictureTest {
protected:
	MonsterPictureTest() { the<BossAudioCfg>().load(); }

	Monster &join(int id, Vec2 at, SceneConfig config = {})
	{
		const auto made = std::static_pointer_cast<Monster>(the<ObjMgr>().create(ObjType::eMonster, id));
		made->setPosition(at);
		made->actArea = scene.areas.current = Rect{0, 40, 960, 160};
		made->turnLeft();
		made->initSceneConfig(std::move(config));
		scene.objJoinScene(made);
		made->brain->start();
		return *made;
	}
};

TEST_F(MonsterPictureTest, ABossRages)
{
	auto &hero = fighter(ObjType::eRole, 1, {300, 110});
	hero.attr.hp = hero.attr.hpLim = 100000;
	auto &boss = join(42000102, {560, 110}, {{"dialogID", "2"}});
	fight(1.2);
	look();
	keep("boss_taunt");
	boss.setHp(1400);
	const auto &brain = static_cast<MonsterBrain &>(*boss.brain);
	for(int i = 0; i < 40 && !brain.isRampage(); i++)
		fight(0.1);
	fight(0.5);
	look();
	keep("boss_rages");
	EXPECT_TRUE(brain.isRampage());
}

TEST_F(MonsterPictureTest, ACaptiveIsFreed)
{
	auto &hero = fighter(ObjType::eRole, 1, {760, 110});
	hero.turnLeft();
	auto &guard = join(42000011, {620, 110}, {{"initState", "3"}, {"initStateParam", "42030001,11,12,13,14"}});
	const auto captive = [&] { return scene.findObjsByType(ObjType::eInBattleNPC); };
	for(int i = 0; i < 80 && (captive().empty() || captive()[0]->getState() != ObjState::eHITTED); i++)
		fight(0.1);
	look();
	keep("captive_beaten");
	guard.beAtk({hero, HitType::eNormal, 10});
	fight(0.3);
	look();
	keep("captive_freed");
	fight(4);
	look();
	keep("captive_runs");
	EXPECT_EQ(guard.getTarget(), &hero);
}
