/*
 * Checks the halberd game from the tap on a target to the points on the screen and in the shop. A
 * shot locks the screen, the server's reply decides target and points, and the lock ends after the
 * shot has been shown, or when the shot is refused, lost or aborted. Two point counts are kept
 * apart: the total of the current event and the points that can be spent. Tests that need a
 * certain course replace the server's answer before they shoot.
 */
#include "Shown.h"
#include "TextsIn.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/mall/MallUI2.h"
#include "features/revels/RevelsController.h"
#include "features/revels/ShootHalberdUI.h"
#include "gameserver/Activities.h"
#include "net/GameSocket.h"
#include "ui/ActivityAboutUI.h"
#include "ui/ScreenLock.h"

namespace {
const Shown shots([] {
	ShootHalberdUI::showDlg();
	// One recorded shot gives the dialog a row to list: target 2, chosen and hit, for 40 points.
	the<GameSocket>().dispatchMessage(HalberdGameState{.shoot_record = {{1, 2, 2, 40}}});
});

class ShootHalberdTest : public Grown<GameTest> {
protected:
	ShootHalberdTest() { the<ActivityCalendar>().allOpen = true; }
	void openShooting()
	{
		tick(0.2);
		the<Screens>().show("ShootHalberdUI");
		ASSERT_TRUE(wait([] { return ShootHalberdUI::getBuiltInstance(); }));
		tick(0.5);
	}
	// The nodes to tap lie beside nodeHalberd, while the targets whose visibility is checked below
	// are its own children with the same numbers.
	void shootAt(int target) { tap(*findVisibleNode("nodeHalberd")->parent()->findChild(target)); }
	bool isTargetVisible(int target) { return findVisibleNode("nodeHalberd")->findChild(target)->visible(); }
	// Each shot hits this target, whichever one the player chooses.
	void makeEveryShotHit(int target)
	{
		// The target is captured by value because the answer is given after this function has
		// returned. The points are 500 even for a wrong guess, so only the target changes how the
		// shot is shown.
		server().answer<GuessHalberdShot>([=](Player &, const GuessHalberdShot &request) {
			return HalberdShot{.total_points = 500, .shoot_record = {{1, uint8_t(target), request.choose, 500}}};
		});
	}
	bool isScreenLocked() { return the<ScreenLock>().isLocked(); }
};
}

TEST_F(ShootHalberdTest, AShotEarnsPointsForTheShop)
{
	openShooting();
	EXPECT_EQ(readLabel("labelFreeTimes"), "3");

	// The fifth box is the stake of 16, after 1, 2, 4 and 8. One free shot leaves 15 to pay, at 10
	// gold each, which is the 150 expected below.
	tap(*findVisibleNode("nodeCheckBox")->findChild(5));
	const int goldBefore = player().role.ga.gold;
	shootAt(3);
	EXPECT_TRUE(isScreenLocked()) << "the screen is locked in the same frame";

	tick(0.2);
	EXPECT_EQ(server().lastReceived<GuessHalberdShot>()->multi, 16);
	EXPECT_EQ(player().role.ga.gold, goldBefore - 150) << "the first of the sixteen shots is free";
	EXPECT_EQ(readLabel("labelTotalPoints"), "0") << "the points are only added once the halberd has landed";

	ASSERT_TRUE(wait([&] { return !isScreenLocked(); }, 2));
	const int points = the<RevelsController>().getHalberdGame().total_points;
	EXPECT_GT(points, 0);
	EXPECT_EQ(readLabel("labelTotalPoints"), std::to_string(points));
	EXPECT_EQ(readLabel("labelPoints"), std::to_string(points));
	// The sixteen shots of one stake make a single row.
	EXPECT_EQ(findList("nodeRecord").get_total_cell(), 1);

	tick(2);
	tap("btnMall");
	ASSERT_TRUE(wait([] { return MallUI2::getBuiltInstance(); }));
	// Dispatched without a purchase: it sets the points left to spend to 7, while the total of the
	// event must stay as it was.
	the<GameSocket>().dispatchMessage(HalberdGoodsBought{0, 7});
	MallUI2::closeDlg();
	tick(1);
	ASSERT_TRUE(ShootHalberdUI::getBuiltInstance()) << "the screen stays open below the shop";
	EXPECT_EQ(readLabel("labelPoints"), "7");
	EXPECT_EQ(readLabel("labelTotalPoints"), std::to_string(points));

	tap("btnAbout");
	EXPECT_TRUE(ActivityAboutUI::getBuiltInstance());
}

// The layout contains the prices, but the event's row in base_off_act_instance.ini decides what players pay.
TEST_F(ShootHalberdTest, ScreenShowsThePriceOfEachStake)
{
	openShooting();
	const std::string texts = collectTexts(*findVisibleNode("nodeCheckBox")->parent());
	const auto &event = *the<ActivityCalendar>().findOpenEvent(ActivityKind::halberd);
	// The price of one shot is the level of the first step in the event's row; at a price of 10, a
	// stake of 16 must show 160元宝.
	const int price = parseActivitySteps(*event.row).front().level;
	for(const int stake : {1, 2, 4, 8, 16})
		EXPECT_NE(texts.find(std::to_string(stake * price) + "元宝"), texts.npos) << stake;
}

TEST_F(ShootHalberdTest, PointsFromAnEarlierEventCanBeSpent)
{
	// Points given as a reward can be spent but were not won in this event, so the total stays 0.
	giveRewards(player(), {{RewardType::eShootHalberdPoint, 35}});
	openShooting();
	EXPECT_EQ(readLabel("labelTotalPoints"), "0");
	EXPECT_EQ(readLabel("labelPoints"), "35");
}

TEST_F(ShootHalberdTest, ScreenStaysLockedWhileAShotIsShown)
{
	setLatency(0); // the test measures how long each shot takes
	openShooting();
	// The seconds are the expected duration of the shot. For 1.1 the lock is checked after 0.05 +
	// 1.0 = 1.05 seconds and its end after 1.3, so a shot may end 0.05 seconds early or 0.2 late.
	// A hit of 0 is none of the three targets.
	const struct {
		int chosen, hit;
		double seconds;
	} cases[] = {{2, 1, 1.1}, {2, 2, 1.6}, {1, 3, 1.6}, {1, 0, 0.6}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testing::Message() << testCase.chosen << " " << testCase.hit);
		makeEveryShotHit(testCase.hit);
		shootAt(testCase.chosen);
		tick(0.05);
		tick(testCase.seconds - 0.1);
		EXPECT_TRUE(isScreenLocked());

		tick(0.25);
		EXPECT_FALSE(isScreenLocked());
		// The targets must be back in place after the shot, since the next case uses the same
		// screen.
		for(int target = 1; target <= 3; target++)
			EXPECT_TRUE(isTargetVisible(target));
		tick(2);
	}
}

TEST_F(ShootHalberdTest, ScreenUnlocksAfterARefusedLostOrAbortedShot)
{
	openShooting();
	server().answer<GuessHalberdShot>([](Player &, const GuessHalberdShot &) { return HalberdShot{.ret = 1}; });
	shootAt(1);
	tick(0.3);
	EXPECT_FALSE(isScreenLocked()) << "the screen unlocks after a refusal";

	server().ignoreMessage<GuessHalberdShot>();
	shootAt(1);
	// Longer than the client waits for a reply; after a shorter tick the screen could still be
	// locked.
	tick(10.2);
	EXPECT_FALSE(isScreenLocked()) << "the screen unlocks after a lost reply";

	makeEveryShotHit(1);
	shootAt(1);
	// Long enough for the reply to arrive, but short of the end of the shot, so that closing the
	// dialog interrupts it.
	tick(0.4);
	EXPECT_TRUE(isScreenLocked());

	ShootHalberdUI::closeDlg(); // as when the scene changes
	tick(1);
	EXPECT_FALSE(isScreenLocked());

	// Refuses the state that the dialog needs in order to open, so neither a dialog nor a lock may
	// be left behind.
	server().answer<RequestHalberdGameState>(
		[](Player &, const RequestHalberdGameState &) { return HalberdGameState{.ret = 1}; });
	the<Screens>().show("ShootHalberdUI");
	tick(1);
	EXPECT_FALSE(ShootHalberdUI::getBuiltInstance());
	EXPECT_FALSE(isScreenLocked());
}
