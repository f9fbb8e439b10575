/*
 * Lets the automatic battle control roles and checks which skills they launch and where they walk.
 * A test defines the skills, overwrites the effect table if it needs special effects, adds roles
 * and enemies and then starts the brain. Launches are read as a string of skill ids in order:
 * 751111 means skill 7, skill 5 and four normal attacks. Some tests add player input or direct
 * launches, after which the brain has to carry on from the new situation.
 */
#include "scene/brains/RoleBrain.h"
#include "harness/Brawler.h"
#include "scene/BattleCourse.h"
#include "scene/HeroTest.h"

using enum EventType::Value;
using enum ObjState::Value;

class RoleBrainTest : public HeroTest {
protected:
	RoleBrainTest() { scene.areas.current = Rect{0, 0, 3000, 400}; }

	// The ids of the skills that the role launches within this time.
	std::string skillsLaunchedDuring(Role &role, double seconds)
	{
		std::string skills;
		// A launch is recognised by a new move object, so a move that is already running at the
		// call isn't counted. The ids are joined without a separator, which is why the tests use
		// ids of one digit.
		const SkillMove *lastMove = role.skillMove.get();
		for(double secondsLeft = seconds; secondsLeft > 0; secondsLeft -= 1 / 30.0) {
			run(1 / 30.0);
			const SkillMove *move = role.skillMove.get();
			if(move != lastMove)
				skills += std::to_string(move->row.skill_id);
			lastMove = move;
		}
		return skills;
	}
};

TEST_F(RoleBrainTest, UsesItsBestSkillThatIsReady)
{
	// The ready skill with the highest prio comes first, so 7 is used before 5. Their cooldowns of
	// 100 and 3 seconds then leave only the normal attack for the rest of the run. Skill 8 has the
	// highest prio but isn't in a slot yet.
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
	// The using-declaration makes the inherited member public here, so that the test can fill in
	// the weapons itself.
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

	// Six seconds are much longer than the cooldown of 1, so a weapon that could be used again
	// would be counted twice.
	const std::string launchedSkills = skillsLaunchedDuring(role, 6);
	EXPECT_EQ(std::ranges::count(launchedSkills, '9'), 1) << launchedSkills;
	EXPECT_EQ(std::ranges::count(launchedSkills, '8'), 1) << launchedSkills;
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
	std::string launchedSkills = skillsLaunchedDuring(role, 0.2);
	releaseButton(eAtkSkill1);
	launchedSkills += skillsLaunchedDuring(role, 4);
	// The 5 is the player's own launch. If the brain stuck to its earlier plan, a second 5 would
	// follow in spite of the cooldown, instead of normal attacks.
	EXPECT_TRUE(launchedSkills.starts_with("511")) << launchedSkills;
}

// A healing skill hits nobody, so the hero needn't walk up to an enemy first.
TEST_F(RoleBrainTest, HeroHealsHimselfWithoutWalkingToAnEnemy)
{
	defineSkills({{.prio = 1}, {.id = 5, .cd = 100, .prio = 5}});
	// Move level 2 belongs to the second skill defined above, the one with id 5.
	files.write("ini/skillEffect.ini", "[2]\nmoveLevelId=2\nactType=80\n");
	// The new effects count only after the table has been loaded again.
	the<SkillCfg>().load();
	putSkillIntoSlot(5, 1);
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1500, 100}, plainAttributes(1e6));
	role.brain->start();
	EXPECT_EQ(skillsLaunchedDuring(role, 0.5), "5");
	// The comparison is exact because the hero must not take a single step.
	EXPECT_EQ(role.position().x, 500);
}

TEST_F(RoleBrainTest, LeapReachesTheNearestEnemyWithAnotherAI)
{
	defineSkills({{}});
	files.write("ini/skillEffect.ini", "[1]\nmoveLevelId=1\nactType=18\nactValue1=90\nactValue2=1\n");
	the<SkillCfg>().load();
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1500, 100}, plainAttributes(1e6));
	// With a different kind of brain, the leap can't rely on a target that RoleBrain has chosen.
	// It has to find the enemy 1000 away by itself.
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
	// Half a second is enough for the leap to cover the 1000 to the monster.
	run(0.5);
	EXPECT_NEAR(role.position().x, 1500, 120);
}

TEST_F(RoleBrainTest, PlayerInputOverridesTheBrain)
{
	defineSkills({{.prio = 1}});
	auto &role = addHero({500, 100});
	addFighter(ObjType::eMonster, {1500, 100}, plainAttributes(1e6));
	role.brain->start();
	// The stick points away from the enemy, so only the player's input can take the hero from 500
	// to below 150.
	moveStick({-90, 0});
	run(1);
	EXPECT_LT(role.position().x, 150);
	// Releasing the stick gives control back to the brain, which turns round and walks towards the
	// monster at 1500.
	moveStick({});
	run(3);
	EXPECT_GT(role.position().x, 1200);
}

// The two roles stand too close to hit each other, and each wants to get in front of the other. They must not run on
// forever.
TEST_F(RoleBrainTest, TwoRolesThatChaseEachOtherMeet)
{
	defineSkills({{.prio = 1}});
	// The attack reaches from 70 to 200 in front of a role, but the two stand only 5 apart, so one
	// of them has to make room before a hit is possible.
	files.write("ini/skillEffect.ini", "[1]\nmoveLevelId=1\nactType=2\nactValue2=1\ntargetFilters=A,F\n"
									   "rangeLeft=70\nrangeRight=200\nrangeTop=100\n");
	the<SkillCfg>().load();
	auto &firstRole = addRole(std::make_shared<Role>(BODY), {500, 100});
	auto &secondRole = addRole(std::make_shared<Role>(BODY), {505, 100});
	// Different camps make the two roles enemies.
	firstRole.side.camp = 1;
	secondRole.side.camp = 2;

	firstRole.brain->start();
	secondRole.brain->start();
	run(4);
	EXPECT_LT(std::min(firstRole.attr.hp, secondRole.attr.hp), plainAttributes().hp);
	EXPECT_LT(firstRole.position().x, 900);
}

TEST_F(RoleBrainTest, StepsAsideBetweenItsAttacks)
{
	defineSkills({{.prio = 1}});
	const auto role = std::make_shared<Role>(BODY);
	auto &opponent = addRole(role, {1500, 200});
	opponent.ai().mEscDistAfterAtk = 300;
	opponent.side.camp = 1;
	addFighter(ObjType::eMonster, {1580, 200}, plainAttributes(1e6));
	opponent.brain->start();

	int attacks = 0;
	float greatestDistance = 0;
	// 300 steps of 1/30 second make 10 seconds. Each call runs a single frame, so the distance is
	// measured in every frame, and a launch gives exactly one id.
	for(int i = 0; i < 300; i++) {
		if(skillsLaunchedDuring(opponent, 1 / 30.0) == "1")
			attacks++;
		greatestDistance = std::max(greatestDistance, std::abs(opponent.position().x - 1580));
	}
	// At least 4 attacks show that the role keeps coming back, and at most 10 that it doesn't
	// simply stand and strike. The distance shows that it really moves away in between.
	EXPECT_GE(attacks, 4);
	EXPECT_LE(attacks, 10);
	EXPECT_GT(greatestDistance, 150);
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

	// The hero is now 2000 away from the monster, so this walk is the brain's own decision and
	// must end when the brain is stopped.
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
	// Each round pulls the hero to the left for 0.3 seconds. If the brain didn't go on from where
	// he then stands and make up for the lost way, the pulls could add up over five rounds and
	// take him below 2000.
	for(int i = 0; i < 5; i++) {
		run(2);
		moveStick({-90, 0});
		run(0.3);
		moveStick({});
		run(3);
		EXPECT_GT(role.position().x, 2000);
	}
}
