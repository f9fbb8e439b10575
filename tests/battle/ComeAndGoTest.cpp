/*
 * Checks that fighters can leave, die and return while jumps, hits and delayed callbacks are still
 * under way. Most tests start such an action, take the fighter out of the scene or interrupt him
 * in the middle of it, and then look at which callbacks ran and in what order. Others cover
 * fighters with unusual beginnings, such as a figure that wasn't preloaded or an id that was
 * reserved in advance.
 */
#include "battle/BattleAuthority.h"
#include "battle/BattleEvent.h"
#include "battle/FightTest.h"
#include "battle/fighter/Act.h"
#include "harness/Brawler.h"
#include "scene/actors/Role.h"

using enum SkillEffectType::Value;
using enum ObjState::Value;

// Fighters join, leave, die and return at awkward moments.
class ComeAndGoTest : public FightTest {
protected:
	static std::shared_ptr<Obj> sharedPointerTo(Obj &obj)
	{
		return std::static_pointer_cast<Obj>(obj.shared_from_this());
	}
};

TEST_F(ComeAndGoTest, FightersCanLeaveTheSceneInAnyCallback)
{
	// Adds a fighter who is still in the air after 0.1 s and who leaves the scene as soon as his
	// jump ends, for whatever reason.
	const auto jumper = [&]() -> Obj & {
		auto &obj = addFighter(ObjType::eRole, {100, 0});
		obj.jump(200, {}, [&](Ended) { scene.objLeaveScene(obj); });
		run(0.1);
		return obj;
	};
	jumper().interruptAndStand(); // as when a message of the server stops the fighter
	// This one is still jumping when the scene is cleared, so his callback asks to leave while the
	// scene is removing its fighters.
	jumper();
	scene.clear();

	auto &hero = addFighter(ObjType::eRole, {100, 0}), &target = addFighter(ObjType::eMonster, {200, 0});
	// Connected after both have joined. The event of the hit removes the target while beAtk is
	// still working on it.
	const auto subscription = scene.events.connect([&](const BattleEvent &event) { scene.objLeaveScene(*event.obj); });
	scene.callLater(0.1, [&] { target.beAtk({hero, HitType::eNormal, 100}); });
	run(0.2);
	EXPECT_EQ(scene.getObjs(), std::vector{&hero});
}

TEST_F(ComeAndGoTest, PendingCallbacksDontRunInTheNextScene)
{
	auto &hero = addFighter(ObjType::eRole, {100, 0});
	// Keeps the fighter alive after scene.clear(), so that the same object can join again and a
	// leftover callback would have a chance to run.
	const auto keep = sharedPointerTo(hero);
	std::vector<Ended> ends;
	int late = 0;
	scene.callLater(1, [&] { late++; });
	hero.callLater(1, [&] { late++; });
	hero.jump(200, {}, [&](Ended how) { ends.push_back(how); });
	run(0.1);
	scene.clear();
	scene.objJoinScene(keep);
	// Both callbacks were due after 1 s, so 2 s would be enough for them to show up. The jump was
	// told once that its fighter is gone and hears nothing more.
	run(2);
	EXPECT_EQ(late, 0);
	EXPECT_EQ(ends, std::vector{Ended::gone});
}

TEST_F(ComeAndGoTest, ShadowHidesWithTheBodyAfterASceneChange)
{
	addFigureResource(3, {{"stand", 0}}, "showShadow=1");
	const auto hero = std::make_shared<Obj>(3, ObjType::eRole);
	hero->loadNow();
	stage().add(hero);
	// Leaving and coming back must not lose the link between body and shadow, nor add a second
	// shadow: two visible children are expected before hiding and none after.
	hero->remove();
	stage().add(hero);
	const auto shows = [](Node *it) { return it->visible(); };
	EXPECT_EQ(std::ranges::count_if(hero->children(), shows), 2);
	hero->setAnimationVisible(false);
	tick(0.1);
	EXPECT_EQ(std::ranges::count_if(hero->children(), shows), 0);
}

TEST_F(ComeAndGoTest, StopIsReportedBeforeTheWalkThatFollows)
{
	struct Ear : BattleAuthority {
		std::string heard;
		void onWalk(const Obj &, Vec2) override { heard += "walked "; }
		void onStop(const Obj &) override { heard += "stood "; }
	};
	const auto ear = std::make_shared<Ear>();
	auto &hero = addFighter(ObjType::eRole, {100, 0});
	scene.authority = ear;
	// The walk begins inside the callback of the interrupted jump, thus within
	// interruptAndStand(). The stop must be reported before this callback runs, or a listener
	// would hear of the walk first and then stop the fighter.
	hero.jump(200, {}, [&](Ended) { hero.walkTo({900, 0}); });
	run(0.1);
	hero.interruptAndStand();
	EXPECT_EQ(hero.getState(), eWALK);
	EXPECT_EQ(ear->heard, "stood walked ");
}

TEST_F(ComeAndGoTest, DeadPlayersCanReviveAndRemovedFightersCanRejoin)
{
	the<ArmCache>().addResourceId(BODY);
	const auto player = std::make_shared<Role>(BODY);
	player->attr = plainAttributes();
	player->loadAnimate();
	scene.objJoinScene(player);
	player->forceDeath();
	run(5);
	// A dead player is still in the scene after 5 s, which makes a revival possible. Health has to
	// be set before he can stand and walk again.
	ASSERT_TRUE(player->scene());
	player->setHp(100);
	player->interruptAndStand();
	run(0.1);
	EXPECT_TRUE(player->walkTo({900, 0}));

	// The shared pointer keeps the monster alive while it is in no scene.
	const auto monster = sharedPointerTo(addFighter(ObjType::eMonster, {100, 0}));
	monster->removeSelf();
	run(0.1);
	EXPECT_FALSE(monster->scene());
	scene.objJoinScene(monster);
	// A full second shows that nothing left over from the removal takes the monster out again.
	run(1);
	EXPECT_TRUE(monster->scene());
}

// An allied trap has no health from the start. The target's figure is the first of its kind, and this test never ticks
// the engine, which would load it in the background.
TEST_F(ComeAndGoTest, TrapHitsATargetWhoseFigureWasNotPreloaded)
{
	auto &trap = addFighter(ObjType::eAssistNPC, {100, 0}, plainAttributes(0));
	trap.brain =
		std::make_unique<Brawler>(trap, std::vector{&makeSkillMove({{.actType = aWGAttack, .actValue2 = "1"}})});
	addFigureResource(2, {{"stand", 0}});
	const auto summoned = std::make_shared<Obj>(2, ObjType::eMonster);
	summoned->attr = plainAttributes();
	summoned->setPosition(200, 0);
	summoned->loadAnimate();
	scene.objJoinScene(summoned);
	run(2);
	EXPECT_LT(summoned->attr.hp, 10000);
}

TEST_F(ComeAndGoTest, ReservedIdsAreNotGivenToOtherFighters)
{
	const ObjId first = scene.reserveId(ObjType::eMonster), ofTheSecondWave = scene.reserveId(ObjType::eMonster);
	EXPECT_EQ(first, ObjId(10001));
	// 10001 and 10002 are reserved, so the next monster gets 10003. A reserved id belongs to no
	// fighter until one is given it.
	EXPECT_EQ(addFighter(ObjType::eMonster, {200, 0}).getInstID(), ObjId(10003));
	EXPECT_EQ(scene.findObj(ofTheSecondWave), nullptr);
	scene.clear();
	EXPECT_EQ(scene.reserveId(ObjType::eMonster), first); // ids start over in each map, so that host and client agree
}

TEST_F(ComeAndGoTest, CallbackThatReschedulesItselfRunsOncePerFrame)
{
	int tries = 0;
	std::function<void()> again = [&] {
		// The limit ends the chain if callbacks with a delay of 0 should run again within the same
		// frame. Then tries would be 100 instead of 3, the number of frames in 0.1 s.
		if(++tries < 100)
			scene.callLater(0, again);
	};
	scene.callLater(0, again);
	run(0.1);
	EXPECT_EQ(tries, 3);
}
