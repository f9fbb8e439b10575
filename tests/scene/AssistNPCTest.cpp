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
		learn({{}, {.id = 5, .cd = 7}});
		row.res_id = BODY;
		row.hpLim = 1000;
		row.walkSpeed = 200;
	}
	AssistNPC &general(Vec2 at)
	{
		const auto made = std::make_shared<AssistNPC>(row);
		made->setPosition(at);
		made->loadAnimate();
		scene.objJoinScene(made);
		return *made;
	}
	MonsterRow row;
	MainRole &role = hero({100, 0});
};

TEST_F(AssistNPCTest, NewTemporaryGeneralReplacesTheOldOne)
{
	auto &forGood = general({200, 0}), &first = general({300, 0});
	first.setDuration(5);
	run(3);
	EXPECT_TRUE(first.checkDuration());
	auto &second = general({400, 0});
	second.setDuration(2);
	EXPECT_FALSE(first.checkDuration());
	run(3);
	EXPECT_FALSE(second.checkDuration());
	run(3); // until both temporary generals have vanished
	EXPECT_EQ(scene.findObjsByType(ObjType::eAssistNPC), (std::vector<Obj *>{&forGood}));
}

TEST_F(AssistNPCTest, ButtonFiresTheGeneralsSkill)
{
	auto &his = general({200, 0});
	role.followers->addFollower(his);
	double coolsDown = 0;
	const auto hear = controls.addListener([&](const JsEvent &event) {
		if(event.type == eAssistSpecialSkillFB)
			coolsDown = event.value;
	});
	press(eAssistSpecialSkill);
	run(0.1);
	EXPECT_NE(his.getState(), eSKILL); // he has no special skill yet
	his.setSpecialSkillInfo(5, 1);
	press(eAssistSpecialSkill);
	run(0.1);
	EXPECT_EQ(his.getState(), eSKILL);
	EXPECT_EQ(coolsDown, 7);
	letGo(eAssistSpecialSkill);
	run(1);
	EXPECT_EQ(his.getState(), eIDLE);
}

TEST_F(AssistNPCTest, LeapFiredByTheButtonReachesTheTarget)
{
	files.write("ini/skillEffect.ini", "[1]\nmoveLevelId=2\nactType=18\nactValue1=90\nactValue2=1\n");
	the<SkillCfg>().load();
	auto &his = general({200, 0});
	role.followers->addFollower(his);
	his.setSpecialSkillInfo(5, 1);
	fighter(ObjType::eMonster, {800, 0});
	his.checkAndFindTarget();
	press(eAssistSpecialSkill);
	run(0.5);
	EXPECT_NEAR(his.position().x, 800, 120);
}

TEST_F(AssistNPCTest, AttacksTheEnemyThatTheHeroHitLast)
{
	auto &his = general({200, 0});
	fighter(ObjType::eMonster, {260, 0});
	auto &far = fighter(ObjType::eMonster, {600, 0});
	his.checkAndFindTarget();
	EXPECT_NE(his.getTarget(), &far);
	role.mLastAtkMonInstID = far.getInstID();
	his.checkAndFindTarget();
	EXPECT_EQ(his.getTarget(), &far);
	far.attr.hp = 0;
	far.setVisible(false); // as while a monster waits to respawn
	his.checkAndFindTarget();
	EXPECT_NE(his.getTarget(), &far);
}

TEST_F(AssistNPCTest, PatrolsInTheNewAreaOnceTheFightMovesOn)
{
	row.patrolLength = 160;
	auto &his = general({300, 50});
	his.actArea = Rect{0, 0, 1000, 100};
	his.brain->start();
	run(3);
	his.actArea = Rect{1000, 0, 1000, 100};
	his.setPosition(1500, 50);
	his.standNow();
	run(5);
	EXPECT_GT(his.position().x, 1000);
}

TEST_F(AssistNPCTest, TrapDisappearsOnlyAfterHittingAnEnemy)
{
	row.hpLim = row.walkSpeed = 0;
	auto &trap = general({200, 0});
	const auto &blow = skill({{.actType = SkillEffectType::aWGAttack, .actValue2 = "1"}});
	trap.launchSkillMove(blow);
	run(1);
	EXPECT_EQ(trap.getState(), eIDLE); // the trap hit nobody, so it stays
	fighter(ObjType::eMonster, {260, 0});
	trap.launchSkillMove(blow);
	run(0.6);
	EXPECT_EQ(trap.getState(), eCOLLAPSE);
	run(4);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eAssistNPC).empty());
}
