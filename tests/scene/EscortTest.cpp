/*
 * Runs an escorted person through a small fight scene and checks where his brain takes him, how he
 * reacts to a hit and what his death reports. The constructor lets him join the scene before it
 * starts his brain. The tests then add portals or an enemy and let the fight run.
 */
#include "battle/BattleEvent.h"
#include "battle/FightTest.h"
#include "config/tables/PortalCfg.h"
#include "scene/actors/EscapeNPC.h"
#include "scene/brains/Brain.h"

class EscortTest : public FightTest {
protected:
	EscortTest()
	{
		scene.areas.current = Rect{0, 0, 1000, 100};
		the<ArmCache>().addResourceId(BODY);
		escort->setPosition(100, 50);
		escort->loadAnimate();
		scene.objJoinScene(escort);
		escort->brain->start();
	}
	Obj &addPortal(int id, Vec2 at)
	{
		// Portal 1 has type 0, which the escorted person passes by; portal 2 has type 3, where he
		// stops.
		files.write("ini/portal.ini", "[1]\nportalType=0\n[2]\nportalType=3\n");
		the<PortalCfg>().load();
		Obj &made = addFighter(ObjType::ePortal, at);
		made.mTpltID = id;
		return made;
	}
	// Initialised before the constructor body, which already uses it.
	const std::shared_ptr<EscapeNPC> escort = std::make_shared<EscapeNPC>(BODY, nullptr);
};

TEST_F(EscortTest, EscortedPersonWaitsAtTheFarEdgeAndDodgesWhenHurt)
{
	run(5);
	const Vec2 waits = escort->position();
	EXPECT_GE(waits.x, 800);
	escort->attr.hp = 5000;
	run(2);
	EXPECT_EQ(escort->position(), waits);
	Obj &bandit = addFighter(ObjType::eMonster, waits + Vec2{-50, 0});
	escort->beAtk({.attacker = bandit, .damage = 10});
	// The dodge may come late, so it gets up to 200 steps of 0.1 s, or 20 s.
	for(int i = 0; i < 200 && escort->position() == waits; i++)
		run(0.1);
	EXPECT_NE(escort->position(), waits);
}

TEST_F(EscortTest, EscortedPersonLeavesOnlyThroughAnEscapePortal)
{
	Obj &common = addPortal(1, {300, 50});
	run(5);
	EXPECT_GE(escort->position().x, 800);
	scene.objLeaveScene(common);
	addPortal(2, {400, 50});
	run(3);
	EXPECT_NEAR(escort->position().x, 400, 8);
}

TEST_F(EscortTest, DeathOfTheEscortedPersonIsReportedOnce)
{
	int eventCount = 0;
	const auto subscription = scene.events.connect([&](const BattleEvent &event) {
		eventCount += event.type == EventType::eEscapeNPCDeath && event.obj == escort.get();
	});
	escort->forceDeath();
	run(4);
	EXPECT_EQ(eventCount, 1);
	EXPECT_FALSE(escort->scene());
}
