/*
 * Checks the two wheels of fortune, from the bare motion of the pointer to the turns that the
 * server grants. WheelSpin is tested alone at several frame rates; the other tests open the
 * dialog, tap its button and compare labels, pointer and controller state. The button is the
 * common signal: it is disabled while a turn is pending or the pointer moves, and its return tells
 * the tests that the result can be read. Clock changes, lost answers and messages dispatched by
 * hand cover events, midnight and slow connections.
 */
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/revels/DrawRouletteUI.h"
#include "features/revels/RevelsController.h"
#include "features/revels/WheelSpin.h"
#include "gameserver/Activities.h"
#include "gameserver/Offers.h"
#include "net/GameSocket.h"
#include "ui/RewardText.h"

namespace {
class RouletteTest : public Grown<GameTest> {
protected:
	RouletteTest() { the<ActivityCalendar>().allOpen = true; }
	// Without a kind the dialog shows the prize wheel; 47 selects the one with the recharge
	// multipliers. The first tick lets the client learn of the open events before the dialog is
	// requested.
	void openWheel(std::optional<int> activityKind = {})
	{
		tick(0.2);
		the<Screens>().show("DrawRouletteUI", {.number = activityKind});
		ASSERT_TRUE(wait([] { return DrawRouletteUI::getBuiltInstance(); }));
		tick(0.5);
	}
	bool canTurnWheel() { return isDialogButtonEnabled("btnDrawRoulette"); }
	float pointerAngle() { return findVisibleNode("sprPointer")->rotation(); }
	template <ServerMessage M> void receive(const M &message) { the<GameSocket>().dispatchMessage(message); }
};
}

// Includes frame rates at which the pointer only reaches multiples of five degrees, the size of its last steps.
TEST(WheelSpinTest, WheelStopsOnTheRightPrizeAtAnyFrameRate)
{
	for(const double secondsPerFrame : {0.2, 0.1, 0.05, 1 / 30.0, 1 / 60.0, 1 / 144.0}) {
		// Each spin starts where the last one stopped, so the wheel is also tested from positions
		// other than zero.
		float startDegrees = 0;
		for(int field = 1; field <= WheelSpin::FIELDS; field++) {
			WheelSpin wheel(startDegrees, field);
			// The count starts at 1 because the call that returns false also takes a frame but
			// doesn't enter the loop body. The limit keeps a wheel that never stops from hanging
			// the test: at 0.2 seconds per frame it is 2.9 / 0.2 + 80 = 94.5 ticks.
			int ticks = 1;
			while(wheel.tick(secondsPerFrame) && ticks < 2.9 / secondsPerFrame + 80)
				ticks++;
			EXPECT_EQ(wheel.getDegrees(), (field - 1) * 45) << "seconds per frame: " << secondsPerFrame;
			EXPECT_EQ(WheelSpin::getFieldAt(wheel.getDegrees()), field);
			EXPECT_GT(ticks * secondsPerFrame, 2.89);
			startDegrees = wheel.getDegrees();
		}
	}
}

TEST_F(RouletteTest, PlayerWinsThePrizeAtThePointer)
{
	openWheel();
	EXPECT_EQ(readLabel("labelDrawChance"), "1") << "every player has one free turn a day";

	// The reference shows the controller's current state, so the number of records has to be
	// copied before the turn.
	const auto &roulette = the<RevelsController>().getRoulette();
	const size_t recordsBefore = roulette.act_draw_record.size();
	tap("btnDrawRoulette");
	EXPECT_FALSE(canTurnWheel()) << "the button is disabled in the same frame";

	tick(1);
	EXPECT_EQ(readLabel("labelDrawChance"), "0");

	ASSERT_TRUE(wait([&] { return canTurnWheel(); }));
	// The test doesn't know the prize in advance and derives it from the pointer. At 90 degrees
	// the field is 3, whose prize has index 2 in act_draw_conf, and it must equal the prize in the
	// newest record, which is at the front.
	const int field = WheelSpin::getFieldAt(pointerAngle());
	EXPECT_EQ(pointerAngle(), (field - 1) * 45);
	ASSERT_EQ(roulette.act_draw_record.size(), recordsBefore + 1);
	EXPECT_EQ(roulette.act_draw_record.front().drawer_name, player().role.ga.name);
	EXPECT_EQ(RewardItem(roulette.act_draw_record.front().reward),
			  RewardItem(roulette.act_draw_conf.at(field - 1).reward));

	tap("btnDrawRoulette"); // refused: no turn is left
	tick(0.5);
	EXPECT_TRUE(canTurnWheel());

	countRechargeForEvents(player(), 60);
	tap("btnDrawRoulette");
	tick(0.5);
	EXPECT_FALSE(canTurnWheel()) << "the recharge earns another turn";
}

TEST_F(RouletteTest, NextEventBringsAnotherFreeTurn)
{
	constexpr double NEW_YEAR = 1798632000, JUNE = 1812542400; // 2026-12-30 and 2027-06-09, at noon
	// With allOpen still set, the dates wouldn't matter and both turns would belong to the same
	// open event.
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().setTime(NEW_YEAR);
	countRechargeForEvents(player(), 120);
	// Uses up the free turn and the two that a recharge of 120 earns at 60 each, so a turn shown
	// in June can only come from the new event.
	for(int turns = 0; turns < 3; turns++)
		the<GameSocket>().send(TurnRoulette{});
	tick(0.5);
	the<WallClock>().setTime(JUNE);
	openWheel();
	EXPECT_EQ(readLabel("labelDrawChance"), "1");
}

TEST_F(RouletteTest, PaidTurnCanBeUsedAfterTheVipLevelHasFallen)
{
	int turns = 0;
	const auto subscription = the<GameSocket>().subscribeTo<RouletteTurned>([&](const RouletteTurned &reply) {
		if(reply.ret == 0)
			turns++;
	});
	// Waits after each request, so that the server handles it before the test changes the VIP
	// level.
	const auto turn = [&] {
		the<GameSocket>().send(TurnRoulette{});
		tick(0.3);
	};
	player().role.ga.vip = 4; // brings a second turn a day
	turn();
	turn();
	player().role.ga.vip = 0;
	countRechargeForEvents(player(), 60);
	// Two turns are used, but level 0 only brings one a day. Counting one daily and one paid turn
	// against the two used ones would leave none, yet this turn must be granted.
	turn();
	EXPECT_EQ(turns, 3);
}

TEST_F(RouletteTest, RechargeMultiplierIsShownUntilTheServerEndsIt)
{
	openWheel(47);
	EXPECT_EQ(readLabel("labelTitle"), text("show_activity.recharge_multi_roulette"));
	EXPECT_EQ(readLabel("labelMsg"), text("show_activity.recharge_multi_none_remind"));

	// Field 4 lies at (4 - 1) * 45 = 135 degrees, and 150 stands for a factor of 1.5. The late
	// answer below names field 2, which would be 45 degrees if this wheel followed it.
	server().answer<TurnMultiplier>([](Player &, const TurnMultiplier &) {
		return MultiplierTurned{.draw_result = {4, 150}, .act_draw_record = {{"<br>", 150}}};
	});
	tap("btnDrawRoulette");
	tick(0.3);
	receive(RouletteTurned{.draw_result = {2, {2, 5}}}); // a late answer for the other wheel
	ASSERT_TRUE(wait([&] { return canTurnWheel(); }));
	EXPECT_EQ(pointerAngle(), 135);
	EXPECT_EQ(readLabel("labelMsg"), text("show_activity.recharge_multi_remind", "1.5"));

	tap("btnDrawRoulette");
	tick(0.5);
	receive(MultiplierOpen{1, 3});
	// Arrives while the wheel is turning again: the pointer returns to 0 at once and the button is
	// enabled without waiting for the spin.
	receive(MultiplierLost{});
	EXPECT_TRUE(canTurnWheel());
	EXPECT_EQ(pointerAngle(), 0);
	EXPECT_EQ(readLabel("labelDrawChance"), "3");
	EXPECT_EQ(readLabel("labelMsg"), text("show_activity.recharge_multi_none_remind"));
}

TEST_F(RouletteTest, RechargeMultiplierEndsAtMidnight)
{
	the<Days>().setDayLength(10);
	openWheel(47);
	tap("btnDrawRoulette");
	ASSERT_TRUE(wait([&] { return canTurnWheel(); }));
	// Here the server draws the factor, so the expected text is built from the state; cur_multi
	// counts hundredths.
	const int multiplier = the<RevelsController>().getMultiplierRoulette().cur_multi;
	EXPECT_EQ(readLabel("labelMsg"), text("show_activity.recharge_multi_remind", multiplier / 100.0));
	EXPECT_EQ(readLabel("labelDrawChance"), "0");

	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.3);
	EXPECT_EQ(readLabel("labelMsg"), text("show_activity.recharge_multi_none_remind"));
	EXPECT_EQ(readLabel("labelDrawChance"), "1");
}

TEST_F(RouletteTest, WheelCanBeTurnedAgainAfterALostOrLateAnswer)
{
	openWheel();
	server().ignoreMessage<TurnRoulette>();
	tap("btnDrawRoulette");
	// Together with the next tick this places the end of the wait for a reply between 9 and 10.5
	// seconds.
	tick(9);
	EXPECT_FALSE(canTurnWheel());

	tick(1.5);
	EXPECT_TRUE(canTurnWheel());
	receive(RouletteTurned{.draw_result = {3, {2, 5}}});
	EXPECT_FALSE(canTurnWheel()) << "the wheel also turns after a late reply";

	ASSERT_TRUE(wait([&] { return canTurnWheel(); }));
	tap("btnDrawRoulette");
	DrawRouletteUI::closeDlg();
	tick(1);
	// The reply finds no dialog. The wheel opened afterwards must start at rest, not with the
	// prize of the abandoned turn.
	receive(RouletteTurned{.draw_result = {3, {2, 5}}});
	tick(5);
	openWheel();
	EXPECT_TRUE(canTurnWheel());
	EXPECT_EQ(pointerAngle(), 0);
}
