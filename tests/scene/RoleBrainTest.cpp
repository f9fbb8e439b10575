#include "scene/brains/RoleBrain.h"
#include "harness/Brawler.h"
#include "scene/BattleCourse.h"
#include "scene/HeroTest.h"

using enum EventType::Value;
using enum ObjState::Value;

class RoleBrainTest : public HeroTest {
protected:
	RoleBrainTest() { scene.areas.current = Rect{0, 0, 3000, 400}; }

	// The ids of the skills that it launches.
	std::string skillsLaunchedDuring(Role &role, double seconds)
	{
		std::string skills;
		const SkillMove *last = role.skillMove.get();
		for(; seconds > 0; seconds -= 1 / 30.0) {
			run(1 / 30.0);
			if(role.skillMove.get() != std::exchange(last, role.skillMove.get()))
				skills += std::to_string(role.skillMove->row.skill_id);
		}
		return skills;
	}
};

TEST_F(RoleBrainTest, UsesItsBestSkillThatIsReady)
{
	defineSkills({{.prio = 1},
				  {.id = 5, .cd = 3, .prio = 5},
				  {.id = 7, .cd = 100, .prio = 7},
				  {.id = 8, .cost = 200, .prio = 9}});
	putSkillIntoSlot(5, 1);
	putSkillIntoSlot(7, 2);
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1000, 120}, plainAttributes(1e6));
	role.brain->start();
	EXPECT_EQ(skillsLaunchedDuring(role, 0.2), "");
	EXPECT_EQ(skillsLaunchedDuring(role, 4), "751111"); // the hero first walks up to the monster
	EXPECT_NEAR(role.position().x, 950, 160);
	role.brain->stop();
	putSkillIntoSlot(8, 3); // skill 8 costs too much force, so the normal attack is used
	role.brain->start();
	EXPECT_EQ(skillsLaunchedDuring(role, 1), "1");
}

TEST_F(RoleBrainTest, UsesEachSacredWeaponOnce)
{
	struct Armed : MainRole {
		using MainRole::MainRole;
		using Role::mCurSacredWeaponTbl;
	};
	defineSkills({{.prio = 1}, {.id = 8, .cd = 1, .prio = 2}, {.id = 9, .cd = 1, .prio = 2}});
	const auto armed = std::make_shared<Armed>(BODY);
	auto &role = addRole(armed, {500, 100});
	armed->mCurSacredWeaponTbl = {{.id = 8}, {.id = 9}};
	addFighter(ObjType::eMonster, {600, 100}, plainAttributes(1e6));
	role.brain->start();
	const std::string used = skillsLaunchedDuring(role, 6);
	EXPECT_EQ(std::ranges::count(used, '9'), 1) << used;
	EXPECT_EQ(std::ranges::count(used, '8'), 1) << used;
}

TEST_F(RoleBrainTest, DoesNotRepeatASkillThatThePlayerHasJustUsed)
{
	defineSkills({{.prio = 1}, {.id = 5, .cd = 100, .prio = 5}});
	putSkillIntoSlot(5, 1);
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1500, 100}, plainAttributes(1e6));
	role.brain->start();
	run(0.5); // the hero walks to the monster to use skill 5
	pressButton(eAtkSkill1);
	const std::string used = skillsLaunchedDuring(role, 0.2);
	releaseButton(eAtkSkill1);
	EXPECT_TRUE((used + skillsLaunchedDuring(role, 4)).starts_with("511")) << used;
}

// A healing skill hits nobody, so the hero needn't walk up to an enemy first.
TEST_F(RoleBrainTest, HeroHealsHimselfWithoutWalkingToAnEnemy)
{
	defineSkills({{.prio = 1}, {.id = 5, .cd = 100, .prio = 5}});
	files.write("ini/skillEffect.ini", "[2]\nmoveLevelId=2\nactType=80\n");
	the<SkillCfg>().load();
	putSkillIntoSlot(5, 1);
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1500, 100}, plainAttributes(1e6));
	role.brain->start();
	EXPECT_EQ(skillsLaunchedDuring(role, 0.5), "5");
	EXPECT_EQ(role.position().x, 500);
}

TEST_F(RoleBrainTest, LeapReachesTheNearestEnemyWithAnotherAI)
{
	defineSkills({{}});
	files.write("ini/skillEffect.ini", "[1]\nmoveLevelId=1\nactType=18\nactValue1=90\nactValue2=1\n");
	the<SkillCfg>().load();
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1500, 100}, plainAttributes(1e6));
	role.brain = std::make_unique<Brawler>(role, std::vector{the<SkillCfg>().getSkillMoveLevel(1, 1, 1)});
	role.brain->start();
	role.launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(1, 1, 1));
	run(1);
	EXPECT_NEAR(role.position().x, 1500, 120);
}

TEST_F(RoleBrainTest, ManualLeapDuringAutomaticBattleReachesTheNearestEnemy)
{
	defineSkills({{}});
	files.write("ini/skillEffect.ini", "[1]\nmoveLevelId=1\nactType=18\nactValue1=90\nactValue2=1\n");
	the<SkillCfg>().load();
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1500, 100}, plainAttributes(1e6));
	role.brain->start(); // the brain has no target yet
	role.launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(1, 1, 1));
	run(0.5);
	EXPECT_NEAR(role.position().x, 1500, 120);
}

TEST_F(RoleBrainTest, PlayerInputOverridesTheBrain)
{
	defineSkills({{.prio = 1}});
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1500, 100}, plainAttributes(1e6));
	role.brain->start();
	moveStick({-90, 0});
	run(1);
	EXPECT_LT(role.position().x, 150);
	moveStick({});
	run(3);
	EXPECT_GT(role.position().x, 1200);
}

// The two roles stand too close to hit each other, and each wants to get in front of the other. They must not run on
// forever.
TEST_F(RoleBrainTest, TwoRolesThatChaseEachOtherMeet)
{
	defineSkills({{.prio = 1}});
	files.write("ini/skillEffect.ini", "[1]\nmoveLevelId=1\nactType=2\nactValue2=1\ntargetFilters=A,F\n"
									   "rangeLeft=70\nrangeRight=200\nrangeTop=100\n");
	the<SkillCfg>().load();
	auto &one = addRole(std::make_shared<Role>(BODY), {500, 100});
	auto &other = addRole(std::make_shared<Role>(BODY), {505, 100});
	one.side.camp = 1;
	other.side.camp = 2;
	one.brain->start();
	other.brain->start();
	run(4);
	EXPECT_LT(std::min(one.attr.hp, other.attr.hp), plainAttributes().hp);
	EXPECT_LT(one.position().x, 900);
}

TEST_F(RoleBrainTest, StepsAsideBetweenItsAttacks)
{
	defineSkills({{.prio = 1}});
	const auto role = std::make_shared<Role>(BODY);
	auto &copy = addRole(role, {1500, 200});
	copy.ai().mEscDistAfterAtk = 300;
	copy.side.camp = 1;
	addFighter(ObjType::eMonster, {1580, 200}, plainAttributes(1e6));
	copy.brain->start();
	int blows = 0;
	float farthest = 0;
	for(int i = 0; i < 300; i++) {
		blows += skillsLaunchedDuring(copy, 1 / 30.0) == "1";
		farthest = std::max(farthest, std::abs(copy.position().x - 1580));
	}
	EXPECT_GE(blows, 4);
	EXPECT_LE(blows, 10);
	EXPECT_GT(farthest, 150);
}

// The hero stops even on the way to a place that he can't reach: the position in front of the enemy lies beyond the
// edge of the area.
TEST_F(RoleBrainTest, StopsWalkingWhenItIsSwitchedOff)
{
	defineSkills({{.prio = 1}});
	auto &role = addHero({2950, 100});
	addFighter(ObjType::eMonster, {3000, 100}, plainAttributes(1e6)).turnRight();
	scene.areas.current = Rect{0, 0, 3000, 400};
	role.attr.total_attack = 0;
	role.brain->start();
	role.walkTo({2000, 100}); // not the brain's decision, so it continues
	role.brain->stop();
	run(0.5);
	EXPECT_EQ(role.getState(), ObjState::eWALK);
	role.setPosition(1000, 100);
	role.brain->start();
	run(0.5);
	EXPECT_EQ(role.getState(), ObjState::eWALK);
	role.brain->stop();
	run(0.1);
	EXPECT_EQ(role.getState(), ObjState::eIDLE);
}

TEST_F(RoleBrainTest, WalksOnWhenNoEnemyIsLeft)
{
	defineSkills({{.prio = 1}});
	auto &role = addHero({500, 100});
	role.brain->start();
	run(10);
	EXPECT_GT(role.position().x, 2500); // towards the place where the next enemies will appear
}

TEST_F(RoleBrainTest, WalkContinuesFromWhereThePlayerReleasesTheJoystick)
{
	defineSkills({{.prio = 1}});
	auto &role = addHero({2600, 100});
	role.brain->start();
	for(int i = 0; i < 5; i++) {
		run(2);
		moveStick({-90, 0});
		run(0.3);
		moveStick({});
		run(3);
		EXPECT_GT(role.position().x, 2000);
	}
}
