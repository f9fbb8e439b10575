/*
 * Plays the two daily draws from the player's side: the tests open a page, tap its button, let
 * simulated time pass and look at the visible nodes, alerts and requests the server has counted. A
 * draw runs on for seconds after its reply, so the tests check moments during the animation as
 * well as after it. During a roll the page can't be changed, and closing the screen has to lift
 * that block. The last test drives the prize light alone, without a game.
 */
#include "AlertHand.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ShowActivities.h"
#include "features/reward/RewardController.h"
#include "gameserver/Activities.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/widgets/Slot.h"

namespace {
// The prize board and the slot machine: daily draws of the first eight days, on the third and fourth page.
class DrawsTest : public Grown<GameTest> {
protected:
	DrawsTest() { the<ActivityCalendar>().allOpen = true; }
	// A failed assertion here only leaves this helper, so the test that called it goes on without
	// the screen.
	void openPage(int page)
	{
		the<Screens>().show("ShowActivities", {.record = ActivityLink{page}});
		ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
		tick(0.5);
	}
	int selectedPage() { return findList("nodeTitle").get_selectedIndex(); }
	static constexpr int BOARD = 3, SLOT = 4;
};
}

TEST_F(DrawsTest, OtherPagesCannotOpenWhileTheSlotMachineRolls)
{
	// The scripted reply fixes the result, so the total of 142 can be expected once the slots have
	// stopped.
	server().answer<DrawSlot>([](Player &, const DrawSlot &) { return SlotDrawn{0, 42, 142, 0}; });
	openPage(SLOT);
	// Pages count from 1 and this list from 0, hence the subtraction.
	EXPECT_TRUE(listActivities()[SLOT - 1].marked);

	tap("btn");
	tick(1);
	EXPECT_FALSE(findVisibleNode("btn"));
	EXPECT_FALSE(listActivities()[SLOT - 1].marked);

	tapRow("nodeTitle", 1);
	EXPECT_EQ(selectedPage(), SLOT) << "no other page opens while the slot machine rolls";

	the<Event>().Trigger(ON_UPDATE_ACTIVITY_INFO); // as the late reply to a claim on another page does
	EXPECT_TRUE(Slot::isRolling());
	EXPECT_TRUE(findVisibleNode("nodeSlot"));

	tick(12);
	const auto *totalGold = static_cast<Label *>(findVisibleNode("labelTotalGold"));
	ASSERT_TRUE(totalGold);
	EXPECT_EQ(totalGold->text(), "142");

	tapRow("nodeTitle", 1);
	EXPECT_EQ(selectedPage(), 1);
}

TEST_F(DrawsTest, PrizeIsAnnouncedWhenTheLightStops)
{
	openPage(BOARD);
	tap("btn");
	tick(3);
	EXPECT_FALSE(isAlertActive());

	ASSERT_TRUE(wait(isAlertActive));
	tapAlertButton("btnOk");
	const auto &board = the<RewardController>().getPrizeDrawInfo();
	ASSERT_EQ(board.total_draw.size(), 1u);
	EXPECT_FALSE(findVisibleNode("btn"));
	EXPECT_EQ(server().countReceived<DrawPrize>(), 1);

	tapRow("nodeTitle", 1);
	EXPECT_EQ(selectedPage(), 1);
}

TEST_F(DrawsTest, PrizeAlertDoesNotOpenInAFight)
{
	openPage(BOARD);
	tap("btn");
	tick(7.5); // the light has just stopped
	enterScene(player(), ObjId(41000201));
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted() && !the<Game>().isTown(); }));
	tick(1);
	EXPECT_FALSE(isAlertActive());
}

TEST_F(DrawsTest, DrawButtonReappearsAtMidnight)
{
	advanceToTuesdayEvening();
	the<Days>().setDayLength(10);
	openPage(SLOT);
	tap("btn");
	tick(14);
	EXPECT_FALSE(findVisibleNode("btn"));

	tapRow("nodeTitle", BOARD);
	tap("btn");
	tick(10);
	tapAlertButton("btnOk");
	// The extra tenth of a second puts the clock past midnight and not exactly on it.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("btn"));

	tapRow("nodeTitle", SLOT);
	tick(0.5);
	tap("btn"); // only this one; the prize board's draw of the day stays unused
	tick(14);
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("btn"));
}

TEST_F(DrawsTest, ClosingTheScreenStopsARunningDraw)
{
	for(const int page : {BOARD, SLOT}) {
		openPage(page);
		tap("btn");
		tick(1);
		ShowActivities::closeDlg();
		// Fifteen seconds outlast either draw, so one that went on after the closing would have
		// opened its alert by now.
		tick(15);
		EXPECT_FALSE(isAlertActive());

		// Changing the page shows that the closed draw no longer blocks the list.
		openPage(1);
		tapRow("nodeTitle", 2);
		EXPECT_EQ(selectedPage(), 2);

		ShowActivities::closeDlg();
		tick(1);
	}
}

TEST_F(DrawsTest, DrawPagesAreListedOnlyOnTheFirstEightDays)
{
	openPage(1);
	// This count includes both draw pages, so day 8 has to give the same number and days 9 and 0
	// two fewer.
	const size_t pagesBefore = listActivities().size();
	for(const auto &[day, drawPages] : {std::pair{8, 2}, {9, 0}, {0, 0}}) {
		the<GameSocket>().dispatchMessage(PrizeBoard{.day_num = int16_t(day)});
		the<GameSocket>().dispatchMessage(SlotLottery{.day_num = int16_t(day)});
		EXPECT_EQ(listActivities().size(), pagesBefore - 2 + drawPages);
	}

	// An empty list removes the other activities, and the loop left the prize board at day 0, so
	// the slot machine comes first.
	the<GameSocket>().dispatchMessage(ActivityList{});
	the<GameSocket>().dispatchMessage(SlotLottery{.day_num = 1, .state = 1});
	EXPECT_EQ(listActivities().front().icon, "slot");
}

TEST(PrizeLightTest, LightSlowsDownAndStopsAfterSevenSeconds)
{
	PrizeLight light;
	std::string hops; // for each tick, whether the light has moved
	auto step = light.tick(0.1);
	while(step != PrizeLight::stays) {
		hops += step == PrizeLight::hops ? '*' : '.';
		step = light.tick(0.1);
	}
	// The seventieth call returns stays, which ends the loop before anything is appended.
	EXPECT_EQ(hops.size(), 69u) << "the light stops at the seventieth tick";
	// The light hops on each tick at first, then on every second one and finally on every fourth.
	EXPECT_EQ(hops, "*******************.*.*.*.*.*.*.*.*.*.*...*...*...*...*...*...*...*..");

	PrizeLight slowLight;
	int ticks = 1;
	while(slowLight.tick(0.25) != PrizeLight::stays)
		ticks++;
	// A tick of 0.25 counts as 0.2 seconds, so seven seconds take 7 / 0.2 = 35 ticks instead of
	// 28. The counter starts at 1 to include the call that ends the loop.
	EXPECT_EQ(ticks, 35) << "each tick only counts whole tenths of a second";
}
