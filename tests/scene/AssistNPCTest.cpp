/*
 * Checks how AssistNPC objects behave in a scene with one hero: how long temporary ones stay, how
 * the hero's button starts their skill, whom they attack, where they patrol and when a trap
 * vanishes. The fixture defines the skill with id 5 and a shared row; tests adjust the row before
 * addGeneral() builds an object from it, and let time pass with run().
 */
#include "scene/actors/AssistNPC.h"
#include "config/tables/MonsterCfg.h"
#include "scene/HeroTest.h"
#include "scene/brains/Brain.h"

using enum EventType::Value;
using enum ObjState::Value;

class AssistNPCTest : public HeroTest {
protected:
	AssistNPCTest()
	{
		defineSkills({{}, {.id = 5, .cd = 7}});
		row.res_id = BODY;
		row.hpLim = 1000;
		row.walkSpeed = 200;
	}
	// After the return only the scene is left to hold the general, so the reference must not be
	// used once the general has vanished.
	AssistNPC &addGeneral(Vec2 at)
	{
		const auto general = std::make_shared<AssistNPC>(row);
		general->setPosition(at);
		general->loadAnimate();
		scene.objJoinScene(general);
		return *general;
	}
	MonsterRow row;
	MainRole &role = addHero({100, 0});
};

TEST_F(AssistNPCTest, NewTemporaryGeneralReplacesTheOldOne)
{
	auto &permanentGeneral = addGeneral({200, 0}), &firstGeneral = addGeneral({300, 0});
	firstGeneral.setDuration(5);
	run(3);
	EXPECT_TRUE(firstGeneral.checkDuration());

	auto &secondGeneral = addGeneral({400, 0});
	// Giving a second general a duration ends the first one at once, although 2 of its 5 seconds
	// are left. The general without a duration is not affected.
	secondGeneral.setDuration(2);
	EXPECT_FALSE(firstGeneral.checkDuration());
	run(3);
	EXPECT_FALSE(secondGeneral.checkDuration());
	run(3); // until both temporary generals have vanished
	EXPECT_EQ(scene.findObjsByType(ObjType::eAssistNPC), (std::vector<Obj *>{&permanentGeneral}));
}

TEST_F(AssistNPCTest, ButtonFiresTheGeneralsSkill)
{
	auto &general = addGeneral({200, 0});
	role.followers->addFollower(general);
	double coolDown = 0;
	const auto subscription = controls.addListener([&](const JsEvent &event) {
		if(event.type == eAssistSpecialSkillFB)
			coolDown = event.value;
	});

	pressButton(eAssistSpecialSkill);
	run(0.1);
	EXPECT_NE(general.getState(), eSKILL); // the general has no special skill yet

	general.setSpecialSkillInfo(5, 1);
	pressButton(eAssistSpecialSkill);
	run(0.1);
	EXPECT_EQ(general.getState(), eSKILL);
	// This is the cd of skill 5 from the fixture, sent to the controls as the skill starts.
	EXPECT_EQ(coolDown, 7);

	releaseButton(eAssistSpecialSkill);
	run(1);
	EXPECT_EQ(general.getState(), eIDLE);
}

TEST_F(AssistNPCTest, LeapStartedWithTheButtonReachesTheTarget)
{
	files.write("ini/skillEffect.ini", "[1]\nmoveLevelId=2\nactType=18\nactValue1=90\nactValue2=1\n");
	// Reads the file just written, so it has to come before the skill is used.
	the<SkillCfg>().load();
	auto &general = addGeneral({200, 0});
	role.followers->addFollower(general);
	general.setSpecialSkillInfo(5, 1);
	addFighter(ObjType::eMonster, {800, 0});
	general.checkAndFindTarget();
	pressButton(eAssistSpecialSkill);
	run(0.5);
	// Walking would not be enough: at speed 200, half a second leads from 200 to 300 only.
	EXPECT_NEAR(general.position().x, 800, 120);
}

TEST_F(AssistNPCTest, AllyAttacksTheEnemyThatTheHeroHitLast)
{
	auto &general = addGeneral({200, 0});
	addFighter(ObjType::eMonster, {260, 0});
	auto &distantEnemy = addFighter(ObjType::eMonster, {600, 0});
	// Without a hit by the hero, the choice falls on the enemy 60 away, not on the one 400 away.
	general.checkAndFindTarget();
	EXPECT_NE(general.getTarget(), &distantEnemy);

	role.mLastAtkMonInstID = distantEnemy.getInstID();
	general.checkAndFindTarget();
	EXPECT_EQ(general.getTarget(), &distantEnemy);

	// The hero's last hit still names this enemy, but a dead one must not be chosen.
	distantEnemy.attr.hp = 0;
	distantEnemy.setVisible(false); // as while a monster waits to respawn
	general.checkAndFindTarget();
	EXPECT_NE(general.getTarget(), &distantEnemy);
}

TEST_F(AssistNPCTest, AllyPatrolsInTheNewAreaOnceTheFightMovesOn)
{
	row.patrolLength = 160;
	auto &general = addGeneral({300, 50});
	general.actArea = Rect{0, 0, 1000, 100};
	general.brain->start();
	run(3);
	// The general now stands at 1500, inside the new area from 1000 to 2000. If it still headed
	// for the old area, 5 seconds at speed 200 could take it back to about 500.
	general.actArea = Rect{1000, 0, 1000, 100};
	general.setPosition(1500, 50);
	general.interruptAndStand();
	run(5);
	EXPECT_GT(general.position().x, 1000);
}

TEST_F(AssistNPCTest, TrapDisappearsOnlyAfterHittingAnEnemy)
{
	// Without hit points and speed the object acts as a trap, which collapses after its blow
	// lands.
	row.hpLim = row.walkSpeed = 0;
	auto &trap = addGeneral({200, 0});
	const auto &blow = makeSkillMove({{.actType = SkillEffectType::aWGAttack, .actValue2 = "1"}});
	trap.launchSkillMove(blow);
	run(1);
	EXPECT_EQ(trap.getState(), eIDLE); // the trap hit nobody, so it stays

	addFighter(ObjType::eMonster, {260, 0});
	trap.launchSkillMove(blow);
	// Long enough for the blow to land, yet short enough to see the collapse before the trap
	// leaves the scene.
	run(0.6);
	EXPECT_EQ(trap.getState(), eCOLLAPSE);
	run(4);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eAssistNPC).empty());
}
