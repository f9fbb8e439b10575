/*
 * Lets fighters attack, walk, dash and be pushed for some simulated seconds, then compares their
 * coordinates with values worked out from speed and time. startRemoteWalk, stopRemoteWalk and
 * startRemoteSkillAttack play the part of another client's reports, and run advances the scene
 * between them. The order of these calls matters, since the effect of a report depends on what the
 * hero is doing when it arrives: walking, flinching, lying or using a skill.
 */
#include "battle/FightTest.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/RemoteWalk.h"
#include "scene/Authorities.h"
#include "scene/actors/Role.h"

using enum SkillEffectType::Value;
using enum ObjState::Value;

// Positions of fighters, the reach of their moves, and walks that other clients report.
class PlaceTest : public FightTest {
protected:
	Obj &hero = addFighter(ObjType::eRole, {500, 300});
};

TEST_F(PlaceTest, ReachOfAnAttackIncludesItsBullets)
{
	const Rect ahead{500, 300, 200, 100}, behind{300, 300, 200, 100};
	const SkillMove blow(makeSkillMove({{.actType = aWGAttack}}));

	EXPECT_EQ(hero.getActualAffectRect(blow), ahead);
	EXPECT_EQ(hero.getActualAffectRect(blow, true), behind);
	hero.atkFacing = ObjOrientation::eLeftUp; // although the hero's body faces right
	EXPECT_EQ(hero.getActualAffectRect(blow), behind);
	// The override would otherwise still decide the direction of the shot below.
	hero.atkFacing.reset();

	// The expected width of 340 is the 300 of the first effect plus the bullet's width of 40. The
	// negative speed puts the reach to the left of x = 500, so it begins at 500 - 340 = 160.
	const SkillMove shot(makeSkillMove({{.actType = aBeginBulletEffect, .actValue1 = "300"},
										{.actType = aSetBulletSize, .actValue1 = "40", .actValue2 = "20"},
										{.actType = aSetBulletHSpeed, .actValue1 = "-900"},
										{.actType = aLaunchBullet}}));
	EXPECT_EQ(hero.getActualAffectRect(shot), (Rect{160, 300, 340, 20}));
}

TEST_F(PlaceTest, FighterBetweenTwoAreasIsMovedIntoTheNextOne)
{
	const std::vector<Rect> areas{{0, 0, 400, 600}, {600, 0, 400, 600}};
	const struct {
		float startX, endX;
		// x = 500 lies in the gap between 400 and 600 and moves to the left edge of the next area.
		// x = 1200 is beyond the last area: the fighter keeps his place but is still assigned to
		// that area.
		int area;
	} cases[] = {{500, 600, 1}, {1200, 1200, 1}, {300, 300, 0}};
	for(auto &expected : cases) {
		hero.setX(expected.startX);
		hero.assignSubArea(areas);
		EXPECT_EQ(hero.position().x, expected.endX);
		EXPECT_EQ(hero.subArea, areas[expected.area]);
	}
	hero.assignSubArea({});
	EXPECT_FALSE(hero.subArea);
}

TEST_F(PlaceTest, FighterWhoRunsOutOfTheAreaIsRemoved)
{
	hero.actArea = Rect{400, 0, 300, 600};
	hero.rushOut();
	run(1.9);
	// He runs at 200 per second: 500 + 1.9 * 200 = 880. That is already past the area's edge at
	// 700, so removal comes some way outside, not at the edge itself.
	EXPECT_NEAR(hero.position().x, 880, 1);
	run(0.2);
	EXPECT_TRUE(scene.getObjs().empty());

	auto &hurtMonster = addFighter(ObjType::eMonster, {500, 300});
	hurtMonster.beAtk({addFighter(ObjType::eRole, {500, 100}), HitType::eNormal, 10});
	hurtMonster.rushOut(); // the monster starts once it has recovered from the hit
	EXPECT_EQ(hurtMonster.getState(), eHITTED);
	run(0.5);
	EXPECT_EQ(hurtMonster.getState(), eWALK);
}

TEST_F(PlaceTest, SmallPositionErrorOfARemoteFighterIsCorrectedWhileWalking)
{
	const Vec2 start = hero.position(), velocity{300, 0};
	// At 300 per second the walk alone covers 150 and 600. An error of 15 is ignored. An error of
	// 250 is blended in: half of it is made up after 0.5 s (150 + 125 = 275) and all of it after 2
	// s (600 + 250 = 850). An error of 350 is too large for that, so the hero jumps at once: 350 +
	// 150 = 500.
	const struct {
		Vec2 error; // of the hero's position
		float distanceAfterHalfASecond, distanceAfterTwoSeconds;
	} cases[] = {{{15, 15}, 150, 600}, // too small to matter
				 {{250, 10}, 275, 850},
				 {{350, 0}, 500, 950}};
	for(auto &expected : cases) {
		hero.setPosition(start);
		startRemoteWalk(hero, start + expected.error, velocity);
		run(0.5);
		EXPECT_NEAR(hero.position().x - start.x, expected.distanceAfterHalfASecond, 1) << expected.error.x;
		run(1.5);
		EXPECT_NEAR(hero.position().x - start.x, expected.distanceAfterTwoSeconds, 1) << expected.error.x;
	}

	hero.mSpeed = 0;
	// The speed becomes the length of the reported velocity, here the root of 300² + 400².
	startRemoteWalk(hero, hero.position(), {300, 400});
	EXPECT_EQ(hero.mSpeed, 500);
}

TEST_F(PlaceTest, DashTowardsTheNextAreaKeepsItsNormalLength)
{
	scene.authority = std::make_shared<RemoteAuthority>();
	// The hero at x = 500 hasn't reached this area yet. Holding him inside it would end the dash
	// at 1500 or beyond instead of 500 + 200 = 700.
	scene.areas.current = Rect{1500, 0, 1000, 600};
	const SkillMoveLevelRow &dash = makeSkillMove({{.actType = aSelfMove, .actValue1 = "200", .actValue2 = "0.2"}});
	hero.launchSkillMove(dash);
	run(0.5);
	EXPECT_NEAR(hero.position().x, 700, 1);
}

TEST_F(PlaceTest, RemoteFighterStopsExactlyAtTheReportedPosition)
{
	startRemoteWalk(hero, hero.position(), {200, 0});
	run(0.5);
	// He has come to x = 600 and walks the remaining 100, so he only becomes idle on arrival.
	stopRemoteWalk(hero, {700, 300});

	EXPECT_EQ(hero.getState(), eWALK);
	run(1);
	EXPECT_EQ(hero.position(), (Vec2{700, 300}));
	EXPECT_EQ(hero.getState(), eIDLE);

	// This stop is 500 away, too far to walk, so he is placed there at once.
	stopRemoteWalk(hero, {1200, 300});
	EXPECT_EQ(hero.position(), (Vec2{1200, 300}));
	EXPECT_EQ(hero.getState(), eIDLE);

	hero.mSpeed = 0; // a fighter that hasn't walked yet can be pushed by a hit
	// With a speed of 0 he could never walk even these 10 units, so the position is set directly.
	stopRemoteWalk(hero, {1190, 300});
	EXPECT_EQ(hero.position(), (Vec2{1190, 300}));
	EXPECT_EQ(hero.getState(), eIDLE);
}

TEST_F(PlaceTest, RemoteFighterCanEnterTheAreaButNotLeaveIt)
{
	scene.areas.current = Rect{700, 0, 500, 600};
	// His x is still left of the area and moves freely towards it. His y would reach 300 + 0.5 *
	// 900 = 750 but is held at 600.
	startRemoteWalk(hero, hero.position(), {200, 900});
	run(0.5);
	EXPECT_NEAR(hero.position().x, 600, 1);
	EXPECT_EQ(hero.position().y, 600); // the upper edge holds him from the start

	// x = 550 is outside the area too, yet the reported stop counts, as he has not entered.
	stopRemoteWalk(hero, {550, 300});
	run(0.5);
	EXPECT_EQ(hero.position().x, 550);
	EXPECT_EQ(hero.getState(), eIDLE);

	startRemoteWalk(hero, hero.position(), {200, 0});
	// Five seconds at 200 would take him to 1550. Now that he has been inside, the right edge at
	// 1200 holds him.
	run(5);
	EXPECT_LT(hero.position().x, 1200);
	EXPECT_GT(hero.position().x, 1100);
}

// The fighter's own client reports no stop, so the hit happened only on this screen.
TEST_F(PlaceTest, RemoteFighterCatchesUpAfterAHitOnThisClientOnly)
{
	startRemoteWalk(hero, hero.position(), {200, 0});
	run(0.5);
	hero.beAtk({addFighter(ObjType::eMonster, {700, 300}), HitType::eNormal, 1});
	EXPECT_EQ(hero.getState(), eHITTED);
	run(1.5);
	EXPECT_EQ(hero.getState(), eWALK);
	run(1);
	// Three seconds at 200 make 600, so he ends where he would have been without the hit: the time
	// lost by flinching is made up.
	EXPECT_NEAR(hero.position().x, 1100, 5);
}

TEST_F(PlaceTest, RemoteFighterFlinchesAtThePositionHisClientReports)
{
	Obj &attacker = addFighter(ObjType::eMonster, {700, 300});
	for(const float pushDistance : {0, 100}) {
		startRemoteWalk(hero, hero.position(), {200, 0});
		run(0.5);

		const Vec2 reportedPosition = hero.position() + Vec2{40, 0};
		hero.beAtk({attacker, HitType::eNormal, 1});
		hero.beatBack(attacker, {pushDistance, 0}, 0.05);
		run(0.1);

		// The report arrives during the flinch and must not cut it short. The correction of 40 is
		// added to the push, so both show in the position before the flinch ends.
		startRemoteWalk(hero, reportedPosition, {}); // the player's client reports where the hero stopped
		run(0.17);
		EXPECT_EQ(hero.getState(), eHITTED);
		EXPECT_NEAR(hero.position().x, reportedPosition.x + pushDistance, 1);
		run(2);
	}
}

TEST_F(PlaceTest, KnockedDownFighterLiesAtThePositionHisClientReports)
{
	startRemoteWalk(hero, hero.position(), {200, 0});
	run(0.5);
	const Vec2 reportedPosition = hero.position() + Vec2{60, 20};
	hero.collapse({100, 0}, 2);
	run(0.2);
	startRemoteWalk(hero, reportedPosition, {}); // the player's client reports where the hero stopped
	run(1);
	EXPECT_EQ(hero.getState(), eLAY);
	// The fall's own 100 still counts on top of the reported position, and the reported y is taken
	// over as well.
	EXPECT_NEAR(hero.position().x, reportedPosition.x + 100, 1);
	EXPECT_NEAR(hero.position().y, reportedPosition.y, 1);
}

TEST_F(PlaceTest, PushedFighterAttacksFromHisNewPosition)
{
	makeSkillMove({});
	stopRemoteWalk(hero, hero.position());
	run(0.5);

	const float startX = hero.position().x;
	Obj &attacker = addFighter(ObjType::eMonster, {700, 300});
	hero.beAtk({attacker, HitType::eNormal, 1});
	hero.beatBack(attacker, {-100, 0}, 0.05);
	run(0.15);
	EXPECT_EQ(hero.getState(), eHITTED); // the player's client has already finished this state

	// The last reported stop was at startX. The attack must end the flinch without pulling him
	// back there, because his own client has seen the push too.
	startRemoteSkillAttack(hero, 1, 1, 1, 1);
	EXPECT_NEAR(hero.position().x, startX - 100, 1);
}

TEST_F(PlaceTest, ReportsDuringASkillSteerItOrWaitForItsEnd)
{
	makeSkillMove({});
	files.write("ini/skillMovesLevel.ini", "[1]\nmoveId=1\nlevel=1\nactionIndex=1\nmoveLaunch=1\n");
	the<SkillCfg>().load();
	const float startX = hero.position().x;
	startRemoteSkillAttack(hero, 1, 1, 1, 1);

	startRemoteWalk(hero, hero.position(), {200, 0});
	// The skill goes on while the reported walk moves him: 0.2 * 200 = 40.
	run(0.2);
	EXPECT_EQ(hero.getState(), eSKILL);
	EXPECT_NEAR(hero.position().x, startX + 40, 1);

	// He is at startX + 40 now. The stop is kept until the skill ends, and only then does he walk
	// the remaining distance.
	stopRemoteWalk(hero, {startX + 150, 300});
	EXPECT_EQ(hero.getState(), eSKILL);
	run(0.4);
	EXPECT_EQ(hero.getState(), eWALK);
	run(1);
	EXPECT_EQ(hero.position(), (Vec2{startX + 150, 300}));

	startRemoteSkillAttack(hero, 1, 1, 1, 1);
	stopRemoteWalk(hero, hero.position());
	// The same report only steered the first skill. The stop before it makes the difference.
	startRemoteWalk(hero, hero.position(), {200, 0});
	EXPECT_EQ(hero.getState(), eWALK) << "the fighter's client reported a stop, so his skill is over";
}

TEST_F(PlaceTest, RemoteFighterIsInvulnerableIfHeWalksWhileGettingUp)
{
	Role &role = addToScene(std::make_shared<Role>(BODY), {500, 300});
	role.collapse({}, 1);
	run(1);
	EXPECT_EQ(role.getState(), eRECOVER);
	startRemoteWalk(role, role.position(), {200, 0});
	EXPECT_EQ(role.getState(), eWALK);
	EXPECT_TRUE(role.invulnerable.isRunning());
}

TEST_F(PlaceTest, WalkContinuesWhenTheAreaGrows)
{
	scene.areas.current = Rect{0, 0, 800, 600};
	// The walk has to stay active while the edge blocks it. If it ended there, the larger area
	// would not set him moving again.
	hero.startWalk({.velocity = {300, 0}});
	run(5);
	const float edge = hero.position().x;
	EXPECT_LT(edge, 800);
	scene.areas.current = Rect{0, 0, 5000, 600};
	run(1);
	EXPECT_NEAR(hero.position().x, edge + 300, 15);
}

TEST_F(PlaceTest, TeammateCanWalkOutsideTheScreen)
{
	scene.authority = std::make_shared<RemoteAuthority>();
	scene.areas.current = Rect{0, 0, 3000, 600};
	scene.areas.hold = Areas::Hold::afterLoop;
	// The hero starts 1000 to the left of the visible part. A teammate held inside it would be at
	// 1500 or beyond, not at 600.
	scene.visibleRect = {1500, 0, 1136, 640};
	startRemoteWalk(hero, hero.position(), {200, 0});
	run(0.5);
	EXPECT_NEAR(hero.position().x, 600, 1);
}
