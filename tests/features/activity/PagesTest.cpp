/*
 * Tests event pages whose buttons send requests of their own: lamps, box hunt, fund, level
 * rewards, old goods and the two draws. Most tests open a page by its event number, tap a button
 * and compare what the client shows with the state of the simulated server. Cooldowns are reached
 * by moving the clock or by feeding the client new counters. The last test runs the same sequence
 * of refused, lost and late replies over six kinds of request, because each has to leave its
 * button usable.
 */
#include "AlertHand.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ShowActivities.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Mail.h"
#include "net/GameSocket.h"
#include "ui/ScreenLock.h"

namespace {
constexpr int FUND_PAGE = 71, LEVELS_PAGE = 81, BOXES = 161, LAMPS = 181, FIRST_RECHARGE = 101, OLD_GOODS = 401;
constexpr int BOX_HUNT = 16, CARP_LAMP = 91410002;

// Notice board pages with functions of their own.
class PagesTest : public Grown<GameTest> {
protected:
	PagesTest() { the<ActivityCalendar>().allOpen = true; }

	void openEvent(int event)
	{
		the<Screens>().show("ShowActivities", {.number = event});
		ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
		tick(0.5);
	}

	void closeScreen()
	{
		ShowActivities::closeDlg();
		tick(1);
	}

	void tapAndWait(const std::string &button)
	{
		tap(button);
		tick(0.2);
	}

	// The text of this label, empty if it isn't visible.
	std::string labelText(const std::string &label)
	{
		// The cast is unchecked, so the name has to belong to a label.
		const Node *node = findVisibleNode(label);
		return node ? static_cast<const Label *>(node)->text() : "";
	}

	template <ServerMessage M> void receive(const M &message) { the<GameSocket>().dispatchMessage(message); }
	// Simulates a message from the server with new counters for this event.
	void updateCounters(int event, std::vector<int> value)
	{
		// The message carries the whole list, so it is rebuilt from what the client holds now and
		// only the counters of the given event are replaced. An id that isn't in the list changes
		// nothing.
		ActivityList list;
		for(auto &activity : the<ActivityController>().getActivities()) {
			list.act_infos.push_back(activity);
			if(activity.act_ins_id == event)
				list.act_infos.back().value = value;
		}
		receive(list);
	}
};
}

TEST_F(PagesTest, PlayerCanPayGoldToGetTheLampRewardAtOnce)
{
	// One lamp is floated and the other has to be left at the end, which shows that paying for the
	// cooldown doesn't use up a second one.
	putIntoBag(player(), CARP_LAMP, 2);
	openEvent(LAMPS);
	tapAndWait("btnFloat2");
	EXPECT_FALSE(findVisibleNode("nodeWorship"));
	EXPECT_FALSE(findVisibleNode("nodeCD")) << "the countdown appears after the lamp's animation";

	tick(3);
	// The cooldown lasts six hours and a few seconds of it have passed, so the last digit is left
	// open.
	EXPECT_TRUE(labelText("labelCDTime").starts_with("05:59:5"));
	tapAndWait("btnClearCD");
	EXPECT_EQ(alertText(), text("show_activity.confirm_clear_dragon_boat_festival_cd", 200));

	const int goldBefore = player().role.ga.gold;
	tapAlertButton("btnOk");
	tick(0.2);
	EXPECT_EQ(player().role.ga.gold, goldBefore - 200);
	EXPECT_TRUE(the<ActivityController>().getActivities()[0].act_suite_id);

	tapAndWait("btnGetReward");
	tapAlertButton("btnOk");
	tick(0.2);
	EXPECT_TRUE(findVisibleNode("nodeWorship"));
	EXPECT_EQ(player().data<Bag>().count(CARP_LAMP), 1);
}

TEST_F(PagesTest, UnclaimedLampRewardArrivesByMailAfterTheEvent)
{
	putIntoBag(player(), CARP_LAMP, 1);
	// The request is sent without the screen, as the reward must not depend on the page being
	// open.
	the<GameSocket>().send(FloatLamp{2});
	tick(0.2);
	the<ActivityCalendar>().allOpen = false; // the event is over
	tick(0.2);
	// Counting the mails instead of looking for one also reveals a reward that is sent twice.
	const auto countGiftMails = [&] {
		return std::ranges::count(player().data<MailBox>().mails, "江上祭灯", &OpenedMail::title);
	};
	EXPECT_EQ(countGiftMails(), 0);

	// The end of the event alone sends no mail; the lamp's six hours have to pass first.
	the<WallClock>().advance(6 * 3600);
	tick(0.2);
	EXPECT_EQ(countGiftMails(), 1);
}

TEST_F(PagesTest, PriceOfSkippingACooldownDependsOnTheTimeLeft)
{
	openEvent(LAMPS);
	// The prices fit one gold for each started 108 seconds: 21600 / 108 = 200, one second more
	// gives 201, and 2 seconds still cost 1.
	for(const auto &[secondsLeft, price] : {std::pair{6 * 3600, 200}, {6 * 3600 + 1, 201}, {2, 1}}) {
		updateCounters(LAMPS, {0, 1, secondsLeft, 0, 1, 2, 3});
		tapAndWait("btnClearCD");
		EXPECT_EQ(alertText(), text("show_activity.confirm_clear_dragon_boat_festival_cd", price));
		tapAlertButton("btnCancel");
		tick(0.2);
	}

	server().ignoreMessage<EndActivityRest>(); // no reply yet, as on a slow connection
	// Both rounds confirm the payment, but the second comes while the first request is unanswered
	// and must not be sent.
	for(int tap = 0; tap < 2; tap++) {
		tapAndWait("btnClearCD");
		tapAlertButton("btnOk");
		tick(0.2);
	}
	EXPECT_EQ(server().countReceived<EndActivityRest>(), 1);

	closeScreen();
	openEvent(BOXES);
	// Here the seconds are the second counter, not the third as for the lamps. 61 seconds cost 2
	// gold, where the lamps' rate would give 1.
	updateCounters(BOXES, {0, 61, 0});
	tapAndWait("btnCD");
	EXPECT_EQ(alertText(), text("show_activity.confirm_clear_beat_cd", 2));

	tapAlertButton("btnCancel");
	tick(62);
	EXPECT_TRUE(findVisibleNode("nodeNoCD")) << "the cooldown ends by itself";
}

// The reply to a request may be a refusal, get lost, or arrive when the player looks at another page.
TEST_F(PagesTest, PlayerCanRetryAfterARefusalOrALostOrLateReply)
{
	enum ReplyFate { refused, lost, late };
	putIntoBag(player(), CARP_LAMP, 9);
	player().role.ga.vip = 8;
	// The line above sets only the server's field, so the client gets the change by a pushed
	// message.
	player().push(HeroAttributesChanged{{{39, 8}}});
	// The Request argument only tells the compiler its type, while the refusal is the value the
	// server really sends. Each call runs all three fates for one button.
	const auto expectUsableAfterEachFate = [this]<ClientMessage Request, ServerMessage Reply>(
											   const ScreenArg &arg, const char *button, Request, Reply refusal) {
		for(const ReplyFate fate : {refused, lost, late}) {
			SCOPED_TRACE(button + std::string(", ") + std::to_string(fate));
			const int requestsBefore = server().countReceived<Request>();
			// Without a value the server stays silent. That serves both the lost and the late
			// reply; the late one is handed to the client further down.
			server().answer<Request>(
				[=](Player &, const Request &) { return fate == refused ? std::optional(refusal) : std::nullopt; });

			the<Screens>().show("ShowActivities", arg);
			ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
			tick(0.5);
			tapAndWait(button);
			// The server's count keeps growing over the rounds, so it is compared with the count
			// before this tap.
			EXPECT_EQ(server().countReceived<Request>(), requestsBefore + 1);
			EXPECT_FALSE(the<ScreenLock>().isLocked());
			EXPECT_TRUE(findVisibleNode(button)) << "the player can try again";

			const int tab = findList("nodeTitle").get_selectedIndex();
			// Moves to a neighbouring page: from the first to the second, otherwise one back, for
			// example from 4 to 3. A late reply then must not bring the old page back.
			tapRow("nodeTitle", tab == 1 ? 2 : tab - 1);
			if(fate == late)
				receive(Reply());
			tick(fate == lost ? 5 : 1); // a lost request blocks its repetition for five seconds
			EXPECT_NE(findList("nodeTitle").get_selectedIndex(), tab);
			closeScreen();
			hideAlert();
		}
	};

	expectUsableAfterEachFate({.number = LAMPS}, "btnFloat2", FloatLamp(), LampFloated{.ret = 1});
	expectUsableAfterEachFate({.number = FUND_PAGE}, "btnBuy", BuyFund(), FundBought{.ret = 3});
	expectUsableAfterEachFate({.number = LEVELS_PAGE}, "btnGet", ClaimActivityReward(),
							  ActivityRewardClaimed{.ret = 3});
	expectUsableAfterEachFate({.number = OLD_GOODS}, "btnGo", TradeOldGoods(), OldGoodsTraded{.ret = 1});
	// The draws are opened by their page number, as they aren't events with a number of their own
	// in these tests.
	expectUsableAfterEachFate({.record = ActivityLink{3}}, "btn", DrawPrize(), PrizeDrawn{.ret = 1, .state = 1});
	expectUsableAfterEachFate({.record = ActivityLink{4}}, "btn", DrawSlot(), SlotDrawn{.ret = 1, .state = 1});
}
