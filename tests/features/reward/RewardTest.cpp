/*
 * Checks the gifts for levels, VIPs and time online, and how the client's knowledge of them
 * follows the server. The tests change the player on the server, request the states through
 * RewardController and read the result after a short tick. Several gifts may be requested before a
 * reply arrives, so requests must neither be repeated nor matched to the wrong answer. Two tests
 * replace the server to see which states outlast a restart; from then on the player has to be
 * looked up on the new server.
 */
#include "features/GrownTest.h"
#include "features/revels/RevelsController.h"
#include "features/reward/RewardController.h"
#include "gameserver/Activities.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"

namespace {
class RewardTest : public Grown<GameTest> {
protected:
	RewardController &rewards() { return the<RewardController>(); }
	void becomeVip(int level)
	{
		// Changes the level on the server only; the refresh brings the client the gift states that
		// result from it.
		player().role.ga.vip = level;
		refreshRewards();
	}
	void refreshRewards()
	{
		rewards().requestRewardStates();
		tick(0.2);
	}
	struct LevelGift {
		GiftState state, vipState; // VIPs get a second gift
		bool operator==(const LevelGift &) const = default;
	};
	// The states must have been requested before and must contain a row for the level, because the
	// row found is used directly.
	LevelGift levelGift(int level)
	{
		const auto &rows = rewards().getRewards().level_rewards;
		const auto row = std::ranges::find(rows, level, &DATA_LEVEL_REWARD::lv);
		return {GiftState(row->state), GiftState(row->vip3_state)};
	}
	// Returns the states after the server's reply, so a refused request shows up as an unchanged
	// pair.
	LevelGift takeLevelGift(int level)
	{
		rewards().takeLevelGift(level);
		tick(0.2);
		return levelGift(level);
	}
};
}

TEST_F(RewardTest, VipsCanTakeALevelGiftASecondTime)
{
	using enum GiftState;

	refreshRewards();
	EXPECT_EQ(levelGift(10), (LevelGift{claimable, early}));
	EXPECT_EQ(takeLevelGift(10), (LevelGift{taken, early}));
	const int remainingRewards = rewards().getTotalRewardNum();
	// Neither a gift already taken nor one for a level not yet reached may change the number of
	// rewards left.
	EXPECT_EQ(takeLevelGift(10), (LevelGift{taken, early}));
	EXPECT_EQ(takeLevelGift(50), (LevelGift{early, early}));
	EXPECT_EQ(rewards().getTotalRewardNum(), remainingRewards);

	becomeVip(3);
	EXPECT_EQ(levelGift(10), (LevelGift{taken, claimable}));
	// The same call now takes the second gift, as the first one is already taken.
	EXPECT_EQ(takeLevelGift(10), (LevelGift{taken, taken}));
}

TEST_F(RewardTest, SeveralGiftsCanBeRequestedAtOnceButEachOnlyOnce)
{
	refreshRewards();
	// There is no tick between the calls, so the second request for level 10 comes while the first
	// is unanswered. It is dropped, which leaves two requests for three calls.
	for(const int level : {10, 15, 10})
		rewards().takeLevelGift(level);
	tick(0.2);
	EXPECT_EQ(server().countReceived<ClaimLevelGift>(), 2);
	for(const int level : {10, 15})
		EXPECT_EQ(levelGift(level).state, GiftState::taken) << level;
}

TEST_F(RewardTest, ClaimedGiftsAndTheBoughtFundSurviveAServerRestart)
{
	constexpr int FUND = 7;
	the<ActivityCalendar>().allOpen = true;
	becomeVip(2);
	// The request to buy needs the ids of the running event, which are taken from the server's
	// data about it.
	const auto fund = makeActivityInfo(player(), FUND);
	the<GameSocket>().send(BuyFund{fund->act_suite_id, fund->act_ins_id});
	rewards().takeLevelGift(10);
	tick(0.2);
	player().line->disconnect();
	const auto newServer = restartServer(server());
	// Moves the clock on by a day before the client connects, so the login falls on a new day and
	// acc_day becomes 2.
	the<WallClock>().advance(86400);
	the<GameSocket>().connect();
	tick(2);
	refreshRewards();
	EXPECT_EQ(levelGift(10).state, GiftState::taken);
	EXPECT_EQ(rewards().getRewards().acc_day, 2) << "the login on another day counts";
	EXPECT_EQ(makeActivityInfo(*newServer->onlinePlayers().at(0), FUND)->value, (std::vector{287, 1}));
}

TEST_F(RewardTest, OnlineTimeAndRechargeMultiplierSurviveAReconnect)
{
	// The clock moves on by more than twenty minutes below. Starting just after midnight keeps all
	// of it within one day, as the multiplier ends at midnight.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 1); // the day has just begun
	the<ActivityCalendar>().allOpen = true;
	// The first gift is due after one minute online.
	tick(61);
	rewards().takeOnlineGift(1);
	the<GameSocket>().send(TurnMultiplier{});
	tick(0.2);
	the<GameSocket>().send(RequestMultiplierState{});
	tick(0.2);
	const int multiplier = the<RevelsController>().getMultiplierRoulette().cur_multi;
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<WallClock>().advance(600);
	the<GameSocket>().connect();
	tick(2);
	refreshRewards();
	EXPECT_EQ(GiftState(rewards().getRewards().online_rewards[0].state), GiftState::taken);
	// The next gift is due at minute 5. About 64 of the 300 seconds have been spent online, which
	// leaves some 236; counting the 600 seconds offline would leave none.
	EXPECT_NEAR(rewards().getTimeToOnlineGift().seconds(), 240, 5);

	// The second time only the connection ends and the server goes on running, so both ways of
	// losing the player are covered.
	newServer->onlinePlayers().at(0)->line->disconnect();
	the<WallClock>().advance(600);
	the<GameSocket>().connect();
	tick(2);
	refreshRewards();
	EXPECT_NEAR(rewards().getTimeToOnlineGift().seconds(), 240, 10) << "time offline doesn't count";

	the<GameSocket>().send(RequestMultiplierState{});
	tick(0.2);
	EXPECT_EQ(the<RevelsController>().getMultiplierRoulette().cur_multi, multiplier);
}

TEST_F(RewardTest, RepliesAreMatchedToVipGiftRequestsInOrder)
{
	becomeVip(4);
	server().ignoreMessage<ClaimVipGift>(); // the answers follow below
	rewards().takeVipGift(2);
	rewards().takeVipGift(4);
	// The replies don't say which gift they mean, so they are matched by order: the refusal
	// belongs to gift 2 and the success to gift 4. The third finds no request and must not add a
	// gift.
	player().push(VipGiftClaimed{.ret = 1});
	player().push(VipGiftClaimed{});
	player().push(VipGiftClaimed{}); // an answer without a request
	tick(0.2);
	EXPECT_EQ(rewards().getVip().take_reward_list, std::vector<uint8_t>{4});
}

TEST_F(RewardTest, PageDisappearsAfterItsLastGift)
{
	struct {
		std::vector<DATA_LEVEL_REWARD> rows;
		bool shown;
	} const cases[] = {{{}, false}, {{{10, 3, 3}}, false}, {{{10, 3, 2}}, false}, {{{10, 3, 3}, {20, 1, 1}}, true}};
	// An empty list hides the page as well, and a single row with something left is enough to keep
	// it. The VIP page doesn't depend on these rows.
	for(auto &testCase : cases) {
		the<GameSocket>().dispatchMessage(WelfareGifts{.level_rewards = testCase.rows});
		EXPECT_EQ(rewards().shouldShowPage(RewardController::LEVEL), testCase.shown) << testCase.rows.size();
	}
	EXPECT_TRUE(rewards().shouldShowPage(RewardController::VIP));
}

// The server sends the number of waiting rewards, and the icons in town follow it.
TEST_F(RewardTest, TownIconsShowWaitingRewards)
{
	struct {
		ClaimableRewardCounts waiting;
		uint8_t lottery;
		bool events, tasks;
	} const cases[] = {{{}, 2, false, false},
					   {{}, 1, true, false},
					   {{.login_draw_num = 1}, 2, true, false},
					   {{.off_act_num = 1}, 2, true, false},
					   {{.target_reward_num = 1}, 2, false, true}};
	// Sent without any tasks, so that daily tasks don't light the task icon and only the counts
	// decide.
	the<GameSocket>().dispatchMessage(EverydayTasksLeft());
	for(auto &testCase : cases) {
		the<GameSocket>().dispatchMessage(SlotLottery{.state = testCase.lottery});
		the<GameSocket>().dispatchMessage(testCase.waiting);
		EXPECT_EQ(the<Functions>().hasLiveEvent(FunctionIDS::Activities), testCase.events);
		EXPECT_EQ(the<Functions>().anythingToDo(FunctionIDS::Task), testCase.tasks);
	}
}

TEST_F(RewardTest, TimeOnlineIsRewardedStepByStep)
{
	refreshRewards();
	const double secondsLeft = rewards().getTimeToOnlineGift().seconds();
	EXPECT_GT(secondsLeft, 0);

	// One second more than needed, so the gift is surely due. Both calls then come before a reply,
	// and only the first may send a request.
	tick(secondsLeft + 1);
	for(int tap = 0; tap < 2; tap++)
		rewards().takeOnlineGift(1);
	tick(0.2);
	EXPECT_EQ(server().countReceived<ClaimOnlineGift>(), 1) << "the second tap sends no request";
	const auto &steps = rewards().getRewards().online_rewards;
	EXPECT_EQ(GiftState(steps[0].state), GiftState::taken);
	EXPECT_EQ(GiftState(steps[1].state), GiftState::early);
	// After the first step the next one, at minute 5, is current, and no gift is waiting until
	// then.
	EXPECT_EQ(rewards().getRewards().minute_id, 5);
	EXPECT_EQ(rewards().getGiftCounts().online_reward_num, 0);
}
