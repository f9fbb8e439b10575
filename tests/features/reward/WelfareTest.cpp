/*
 * Plays the welfare screen and the seven-day calendar against a game server that runs inside the
 * test. A tap sends a request, the server's answer changes what RewardController holds, and the
 * tests then read the visible nodes, the list rows and the messages the server has received. Tests
 * replace single answers with answer() or hold them back with ignoreMessage(), while receive()
 * hands a message straight to the client's socket and leaves the server's own state as it was.
 * Answers need time, so a tick has to come between an action and its check.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "core/Scheduler.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/Input.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ShowActivities.h"
#include "features/recharge/RechargeController.h"
#include "features/reward/LoginRewardUI.h"
#include "features/reward/WelfareUI.h"
#include "gameserver/Activities.h"
#include "gameserver/Recharge.h"
#include "net/GameSocket.h"
#include "scene/TownArrival.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
// The tap comes from the scheduler 0.15 seconds after the calendar is requested. The callback uses
// the built instance without a check, so the calendar must be complete by then. find() is given no
// day and takes the card it meets in the catalog.
const Shown calendarGift([] {
	LoginRewardUI::showDlg();
	the<Scheduler>().delayCall(
		[] {
			auto *leaf = LoginRewardUI::getBuiltInstance()->node("nodeCatalog").find<MenuItem>("btnCard");
			leaf->onTap(1, *leaf);
		},
		0.15);
});

// Event tiers count their states differently from the welfare gifts: a claimable tier is 1, which
// would mean EARLY for a welfare gift. The two kinds of constants must not be mixed.
constexpr uint8_t EARLY = 1, CLAIMABLE = 2, TAKEN = 3, CLAIMABLE_IN_EVENT = 1;

class WelfareTest : public Grown<GameTest> {
protected:
	WelfareTest() : Grown(32) {}

	// The page is only a wish, as the screen may open at another tab with a waiting gift; a test
	// that depends on a tab taps it afterwards. A failed ASSERT_TRUE leaves only this helper, and
	// the calling test goes on.
	void openPage(int page = RewardController::ONLINE)
	{
		WelfareUI::showDlg({.number = page});
		ASSERT_TRUE(wait([] { return WelfareUI::getBuiltInstance(); }));
		tick(0.5);
	}

	// The message reaches the client without passing through the server, so the next real answer
	// can overwrite what it brought. The short tick lets the open screen react.
	template <ServerMessage M> void receive(const M &message)
	{
		the<GameSocket>().dispatchMessage(message);
		tick(0.1);
	}

	bool isViewOpen(const char *view) { return findVisibleNode(view) != nullptr; }

	// Rows count from 1. Neither the cell nor the named node is checked for null, so the row must
	// have been built before the call.
	Node &findInRow(const char *listName, int row, const char *name)
	{
		return *findList(listName).get_item(row)->find(name);
	}

	struct GiftButton {
		const char *list; // null for a button outside of lists
		const char *name;
	};
	// In a list this is the last button that can be tapped, null if there is none.
	Node *findGiftButton(const GiftButton &button)
	{
		if(!button.list)
			return findVisibleNode(button.name);

		auto &rows = findList(button.list);
		// A cell can be null, and a button can be hidden or disabled once its gift is taken. Each
		// of these is passed over, so that the caller gets a button that reacts to a tap.
		for(int i = rows.get_total_cell(); i > 0; i--)
			if(ListItem *cell = rows.get_item(i)) {
				auto *item = cell->find<MenuItem>(button.name);
				if(item && item->visible() && item->isEnabled())
					return item;
			}
		return nullptr;
	}
};
}

TEST_F(WelfareTest, EventsOpenWhenTheWelfareScreenClosesAfterLogin)
{
	onTownEntered(true);
	ASSERT_TRUE(wait([] { return WelfareUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_TRUE(isViewOpen("dailyView"));

	WelfareUI::closeDlg();
	EXPECT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));

	// The events are closed here, since a screen left open would make the later checks for a
	// missing instance fail.
	ShowActivities::closeDlg();
	tick(1);

	openPage();
	WelfareUI::closeDlg();
	tick(1);
	EXPECT_FALSE(ShowActivities::getInstance()) << "the events only open after a login";

	onTownEntered(true);
	ASSERT_TRUE(wait([] { return WelfareUI::getBuiltInstance(); }));
	// This closes the welfare screen by another way than closeDlg(), which is the one that leads
	// on to the events.
	the<UIMgr>().closeAllDlg();
	tick(1);
	EXPECT_FALSE(ShowActivities::getInstance()) << "the events don't open when all dialogs are closed at once";
}

// The order of the tabs decides, not the number of gifts: one online gift wins over two daily
// ones, and daily gifts win over the sign-in. Without a waiting gift the sign-in tab stays.
TEST_F(WelfareTest, OpensTheFirstTabWithAWaitingGift)
{
	struct {
		ClaimableRewardCounts waiting;
		const char *view;
	} const cases[] = {{{}, "signInView"},
					   {{.login_reward_num = 2, .sign_in_num = 1}, "dailyView"},
					   {{.level_reward_num = 1}, "levelView"},
					   {{.online_reward_num = 1, .login_reward_num = 2}, "onlineView"}};
	openPage(RewardController::SIGN_IN);
	for(auto &testCase : cases) {
		// Going back to the sign-in tab keeps a view left open by the previous case from passing
		// the check of the next one.
		tap("btnSignIn");
		receive(testCase.waiting);
		// The controller's own list is sent to it again, so the gifts stay the same and only the
		// new counts can make the screen choose another tab.
		receive(the<RewardController>().getRewards());
		EXPECT_TRUE(isViewOpen(testCase.view)) << testCase.view;
	}
}

TEST_F(WelfareTest, TabDisappearsAfterItsLastGift)
{
	// The daily and the level gift each still have CLAIMABLE as one of their two states, yet the
	// test expects their tabs to be hidden like that of the online gift.
	server().answer<RequestWelfareGifts>([](Player &, const RequestWelfareGifts &) {
		WelfareGifts gifts;
		gifts.login_rewards = {{1, TAKEN, CLAIMABLE}};
		gifts.online_rewards = {{60, TAKEN}};
		gifts.level_rewards = {{10, CLAIMABLE, TAKEN}};
		return gifts;
	});
	// With this request unanswered, only the list of gifts arrives. The missing half is delivered
	// by hand further down, which shows that the screen was waiting for it.
	server().ignoreMessage<RequestVipState>();
	receive(ClaimableRewardCounts());
	WelfareUI::showDlg({.number = RewardController::ONLINE});
	tick(0.5);
	EXPECT_FALSE(WelfareUI::getBuiltInstance()) << "the screen waits for both replies";

	receive(VipState());
	ASSERT_TRUE(wait([] { return WelfareUI::getBuiltInstance(); }));
	tick(0.5);
	for(const char *hiddenTab : {"btnOnline", "btnDaily", "btnLevel"})
		EXPECT_FALSE(findVisibleNode(hiddenTab)) << hiddenTab;
	EXPECT_TRUE(isViewOpen("vipView"));
}

TEST_F(WelfareTest, TakingALevelGiftKeepsTheListPosition)
{
	openPage(RewardController::LEVEL);
	tap("btnLevel");
	const auto &levels = the<RewardController>().getRewards().level_rewards;
	// The list's rows count from 1 and the vector from 0, hence the added one: a gift at index 2
	// is in row 3.
	const auto row = std::ranges::find(levels, 10, &DATA_LEVEL_REWARD::lv) - levels.begin() + 1;
	findList("nodeLevelReward").set_page(1);
	tick(0.2);
	const Vec2 offsetBefore = findList("nodeLevelReward").offset();
	tap(findInRow("nodeLevelReward", row, "btnGet"));
	tick(0.3);
	EXPECT_EQ(server().lastReceived<ClaimLevelGift>()->level, 10);

	tap("btnLevel"); // the answer has switched to another tab with a waiting gift
	tick(0.1);
	EXPECT_EQ(findList("nodeLevelReward").offset(), offsetBefore);
	EXPECT_FALSE(findInRow("nodeLevelReward", row, "btnGet").visible() &&
				 dynamic_cast<MenuItem &>(findInRow("nodeLevelReward", row, "btnGet")).isEnabled());

	// Only the server knows of the new VIP level at first. The client learns that the same row has
	// a second gift when it asks for the reward states again.
	player().role.ga.vip = 3;
	the<RewardController>().requestRewardStates();
	tick(0.3);
	auto &secondGift = dynamic_cast<MenuItem &>(findInRow("nodeLevelReward", row, "btnGet"));
	EXPECT_TRUE(secondGift.visible() && secondGift.isEnabled());
	EXPECT_EQ(findList("nodeLevelReward").get_item(row)->find<Label>("labelBtnGetTitle")->text(), "VIP3再领一次");
}

// On each tab the server first refuses the gift, then does not answer, and finally sends a late answer.
TEST_F(WelfareTest, GiftsCanBeRequestedAgainAfterARefusalOrTimeout)
{
	// The server decides by its own record and the client shows its own copy, so the value 2 is
	// both stored and pushed.
	player().role.ga.vip = 2;
	player().push(HeroAttributesChanged{{{39, 2}}});
	tick(61); // a gift is due after the first minute online
	openPage();

	// Ask and Reply are deduced from the last two arguments, whose values aren't used. Each call
	// makes two requests: the first is refused with ret 3, the second gets no answer because
	// ignoreMessage() has replaced the handler by then. After both, the screen must be unlocked
	// and the button must still react. The default Reply at the end plays the late answer.
	const auto expectRepeatable = [&]<class Ask, class Reply>(const char *tab, const GiftButton &button, Ask, Reply) {
		SCOPED_TRACE(tab);
		tap(tab);
		tick(0.2);

		// The server's count runs on through the whole test, so the two requests are measured from
		// here: with 4 received before, the checks expect 5 and then 6.
		const int requestsBefore = server().countReceived<Ask>();
		server().answer<Ask>([](Player &, const Ask &) { return Reply{.ret = 3}; });
		for(int times = 1; times <= 2; times++) {
			ASSERT_TRUE(findGiftButton(button));
			tap(*findGiftButton(button));
			tick(0.1);
			tick(0.5); // after the answer: a sooner tap would count as a double tap
			EXPECT_EQ(server().countReceived<Ask>(), requestsBefore + times);
			EXPECT_FALSE(the<ScreenLock>().isLocked());
			server().ignoreMessage<Ask>();
		}
		EXPECT_TRUE(findGiftButton(button)) << "the gift can be requested again";
		receive(Reply{});
		tick(0.2);
		EXPECT_TRUE(WelfareUI::getBuiltInstance());
	};

	expectRepeatable("btnOnline", {"nodeOnlineReward", "btnGet"}, ClaimOnlineGift(), OnlineGiftClaimed());
	expectRepeatable("btnDaily", {"nodeDailyReward", "btnGet"}, ClaimLoginGift(), LoginGiftClaimed());
	expectRepeatable("btnDaily", {nullptr, "btnGetAll"}, ClaimAllLoginGifts(), AllLoginGiftsClaimed());
	expectRepeatable("btnLevel", {"nodeLevelReward", "btnGet"}, ClaimLevelGift(), LevelGiftClaimed());
	expectRepeatable("btnVip", {"nodeShowList", "btnGet"}, ClaimVipGift(), VipGiftClaimed());
	// The late answer to the VIP gift still counts: the list of taken gifts now holds the hero's
	// VIP level.
	EXPECT_EQ(the<RewardController>().getVip().take_reward_list, std::vector<uint8_t>{2});

	expectRepeatable("btnSignIn", {nullptr, "btnSignInAndGetReward"}, SignInToday(), SignedInToday());
	EXPECT_FALSE(findVisibleNode("btnSignInAndGetReward"));

	tap("btnNumber");
	// An empty field sends nothing, so the code has to be typed before the button is tried. It
	// must also survive the second tap on the tab inside the lambda.
	WelfareUI::getBuiltInstance()->node<EditBox>("edtActiveNum").setText("1234");
	expectRepeatable("btnNumber", {nullptr, "btnActiveConfirm"}, RedeemGiftCode(), GiftCodeRedeemed());
}

// The screens behind the store stay open, so they have to show the purchase.
TEST_F(WelfareTest, PurchasesUpdateTheOpenScreens)
{
	// With all events open, the purchases below can make progress in them whatever the date of the
	// test.
	the<ActivityCalendar>().allOpen = true;
	openPage(RewardController::VIP);
	EXPECT_FALSE(findVisibleNode("nodeVipHave"));

	creditOrder(server(), createOrder(player()), 6, false);
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("nodeVipHave"));
	EXPECT_GT(the<RechargeController>().getRechargeInfo().vip_value, 0);

	the<Screens>().show("ShowActivities");
	ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
	const auto countClaimableRewards = [] {
		int rewards = 0;
		for(auto &event : the<ActivityController>().getActivities())
			rewards += std::ranges::count(event.act_reward_infos, CLAIMABLE_IN_EVENT, &ActivityTier::reward_state);
		return rewards;
	};

	// The first purchase may already have made some tiers claimable, so the test compares with the
	// count just before the second one instead of expecting a fixed number.
	const int rewardsBefore = countClaimableRewards();
	creditOrder(server(), createOrder(player()), 648, false);
	tick(0.5);
	EXPECT_GT(countClaimableRewards(), rewardsBefore);
}

TEST_F(WelfareTest, OnlineTimeGiftCanBeTakenWhenDue)
{
	// One second past midnight the time online has only begun to count for the new day, so the
	// first gift can't be due yet.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 1); // the day has just begun
	tick(0.7); // the server's count of the time online may be a little behind
	openPage();
	tap("btnOnline"); // the screen may open at another tab with a waiting gift
	const auto isGiftEnabled = [this](int row) {
		return dynamic_cast<MenuItem &>(findInRow("nodeOnlineReward", row, "btnGet")).isEnabled();
	};
	EXPECT_FALSE(isGiftEnabled(1));

	tick(60);
	ASSERT_TRUE(isViewOpen("onlineView")) << "the open tab doesn't change";
	EXPECT_TRUE(isGiftEnabled(1));

	tap("btnSignIn");
	// Together with the 60 seconds above this makes 300 seconds, enough for the second gift. It
	// falls due while another tab is open, and that tab must stay.
	tick(240);
	EXPECT_TRUE(isViewOpen("signInView"));

	tap("btnOnline");
	tick(0.2);
	EXPECT_TRUE(isGiftEnabled(2));
}

TEST_F(WelfareTest, ListOpensAtTheWaitingGift)
{
	// The handler runs long after this lambda has returned, so it holds its own copy of the reply.
	// Day 0 matches no row, as the days run from 1 to 12, and so leaves every gift EARLY.
	const auto setWaitingDay = [this](int claimableDay) {
		WelfareGifts reply{.online_rewards = {{1, EARLY}}};
		for(int day = 1; day <= 12; day++)
			reply.login_rewards.push_back({uint8_t(day), day == claimableDay ? CLAIMABLE : EARLY, EARLY});
		server().answer<RequestWelfareGifts>([reply](Player &, const RequestWelfareGifts &) { return reply; });
	};

	receive(ClaimableRewardCounts());
	// With day 9 waiting the list opens at page 3 and all gifts can be claimed with one button.
	// With none waiting it opens at page 1 and that button is disabled.
	for(const auto &[claimableDay, page] : {std::pair(9, 3), {0, 1}}) {
		setWaitingDay(claimableDay);
		openPage(RewardController::DAILY);
		EXPECT_EQ(findList("nodeDailyReward").get_cur_page(), page);
		EXPECT_EQ(isDialogButtonEnabled("btnGetAll"), claimableDay > 0);

		findList("nodeDailyReward").set_page(1);
		receive(ClaimableRewardCounts());
		EXPECT_EQ(findList("nodeDailyReward").get_cur_page(), 1)
			<< "the open list doesn't scroll when gifts become claimable";

		// The position is chosen when the screen opens, so the next case needs a newly opened
		// screen.
		WelfareUI::closeDlg();
		tick(0.5);
	}
}

TEST_F(WelfareTest, MissedSignInsCanBeMadeUp)
{
	// Today is day 3: day 1 is signed, day 2 was missed and can be made up, and day 4 is still to
	// come, so it shows neither mark.
	server().answer<RequestWeeklySignIns>([](Player &, const RequestWeeklySignIns &) {
		return WeeklySignIns{.sign_in_info = {1, 0, 0, 0, 0, 0, 0}, .day_of_week = 3};
	});
	receive(ClaimableRewardCounts{.sign_in_num = 1});
	openPage(RewardController::SIGN_IN);
	const auto isShownOnDay = [this](int day, const char *name) {
		return findInRow("nodeSignInRewardBg", day, name).visible();
	};
	EXPECT_TRUE(isShownOnDay(1, "sprHaveGot"));
	EXPECT_TRUE(isShownOnDay(2, "btnMakeUpSignIn"));
	EXPECT_FALSE(isShownOnDay(4, "btnMakeUpSignIn") || isShownOnDay(4, "sprHaveGot"));
	EXPECT_EQ(readLabel("labelSignInAndGetReward"), "签到领奖");

	// Only day 2 is accepted with ret 0; a request that names another day would be refused and the
	// check below would fail.
	server().answer<SignInMissedDay>([](Player &, const SignInMissedDay &request) {
		return MissedDaySignedIn{.day_of_week = request.day_of_week, .ret = uint8_t(request.day_of_week == 2 ? 0 : 1)};
	});
	tap(findInRow("nodeSignInRewardBg", 2, "btnMakeUpSignIn"));
	tick(0.3);
	EXPECT_TRUE(isShownOnDay(2, "sprHaveGot"));
	EXPECT_TRUE(findVisibleNode("btnSignInAndGetReward"));

	server().answer<SignInToday>([](Player &, const SignInToday &) { return SignedInToday(); });
	tap("btnSignInAndGetReward");
	tick(0.3);
	EXPECT_EQ(readLabel("labelSignInAndGetReward"), "已领取");
	EXPECT_FALSE(findVisibleNode("btnSignInAndGetReward"));
	EXPECT_TRUE(findVisibleNode("sprNoteSignIn")) << "the badge stays until the server sends new counts";
	// Day 1, the made-up day 2 and today's day 3 fill three sevenths of the 720 wide bar, about
	// 308.6.
	EXPECT_NEAR(WelfareUI::getBuiltInstance()->node("sprSignInProgress").size().width, 720 * 3 / 7.0, 1);

	tap("btnSignInChest5");
	EXPECT_TRUE(isAlertActive());
}

TEST_F(WelfareTest, PlayerCanSignInAgainAfterMidnight)
{
	// Midnight then leads from Tuesday to Wednesday, so the days stay in the same week.
	advanceToTuesdayEvening();
	the<Days>().setDayLength(10);
	openPage();
	tap("btnSignIn");
	tap("btnSignInAndGetReward");
	tick(0.3);
	EXPECT_FALSE(findVisibleNode("btnSignInAndGetReward"));

	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("btnSignInAndGetReward"));
	EXPECT_TRUE(isViewOpen("signInView"));
}

TEST_F(WelfareTest, DayWithoutSignInCountsAsMissedAfterMidnight)
{
	constexpr int TUESDAY = 2;
	advanceToTuesdayEvening();
	openPage();
	tap("btnSignIn");
	tick(0.3);
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	// The button signs in for the new day. Tuesday in row 2 therefore stays open to be made up,
	// and the gift is marked as taken in row 3.
	tap("btnSignInAndGetReward");
	tick(0.3);
	EXPECT_TRUE(findInRow("nodeSignInRewardBg", TUESDAY, "btnMakeUpSignIn").visible());
	EXPECT_TRUE(findInRow("nodeSignInRewardBg", TUESDAY + 1, "sprHaveGot").visible());
}

TEST_F(WelfareTest, TappedTabStaysOpenWhileOtherGiftsWait)
{
	openPage(RewardController::SIGN_IN);
	// The online tab comes before the daily one when the screen chooses by itself, so the online
	// gift would win here if the tap didn't.
	receive(ClaimableRewardCounts{.online_reward_num = 1, .login_reward_num = 9});
	tap("btnDaily");
	tick(0.5);
	EXPECT_TRUE(isViewOpen("dailyView"));
}

TEST_F(WelfareTest, LateAnswerDoesNotSwitchTheTab)
{
	openPage();
	setLatency(0.3);
	tap("btnLevel");
	findList("nodeLevelReward").set_page(1);
	tick(0.2);
	tap(findInRow("nodeLevelReward", 1, "btnGet"));
	tick(0.8); // the gift has been confirmed, but the new list of gifts is still to come
	tap("btnSignIn");
	// The new list arrives during this second. It must neither leave the tapped tab nor keep the
	// controller waiting for the claim.
	tick(1);
	EXPECT_TRUE(isViewOpen("signInView"));
	EXPECT_FALSE(the<RewardController>().isTakingGift());
}

// An answer rebuilds all rows of the list.
TEST_F(WelfareTest, AnswerDoesNotInterruptATapOnAnotherGift)
{
	openPage(RewardController::LEVEL);
	receive(ClaimableRewardCounts());
	tap("btnLevel");
	WelfareGifts gifts{.level_rewards = {{10, CLAIMABLE, EARLY}, {20, CLAIMABLE, EARLY}}};
	// Presses the button, lets an answer rebuild the rows, and lifts the finger at the same point.
	// The position is taken before the answer, because the pressed node may be gone afterwards.
	const auto tapDuringReply = [&](int row, WelfareGifts reply) {
		const Vec2 buttonPosition = findInRow("nodeLevelReward", row, "btnGet").localToWorld({20, 20});
		the<Input>().touchBegan(1, buttonPosition);
		tick(0.1);
		receive(reply);
		the<Input>().touchEnded(1, buttonPosition);
		tick(0.1);
	};

	receive(gifts);
	gifts.level_rewards[0].state = TAKEN;
	tapDuringReply(2, gifts);
	EXPECT_EQ(server().countReceived<ClaimLevelGift>(), 1);
	EXPECT_EQ(server().lastReceived<ClaimLevelGift>()->level, 20);

	tick(2);
	gifts.level_rewards[0].state = CLAIMABLE;
	receive(gifts);
	// Row 1 changes from level 10 to level 30 under the finger. The release hits a claimable
	// button, but not the gift that was pressed, so the count of requests stays at 1.
	gifts.level_rewards[0].lv = 30;
	tapDuringReply(1, gifts);
	EXPECT_EQ(server().countReceived<ClaimLevelGift>(), 1) << "a gift that replaced the pressed one isn't requested";
}

TEST_F(WelfareTest, NextDayOfTheCalendarLightsUpAtMidnight)
{
	LoginRewardUI::showDlg();
	ASSERT_TRUE(wait([] { return LoginRewardUI::getBuiltInstance(); }));
	tick(0.5);
	// The reference is used again after midnight, so the calendar has to update this card in
	// place; a rebuilt card would leave the reference dangling.
	Node &secondDay = *LoginRewardUI::getBuiltInstance()->node("nodeCatalog").findChild(2);
	EXPECT_FALSE(secondDay.find("sprWaits")->visible());
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_TRUE(secondDay.find("sprWaits")->visible());
}

TEST_F(WelfareTest, ACodeIsSentAsItWasTyped)
{
	openPage();
	tap("btnNumber");
	// The field is still empty, and this tap must not send a request.
	tap("btnActiveConfirm");
	EXPECT_EQ(server().countReceived<RedeemGiftCode>(), 0);
	WelfareUI::getBuiltInstance()->node<EditBox>("edtActiveNum").setText("YINGXI ");
	tap("btnActiveConfirm");
	tick(0.2);
	EXPECT_EQ(server().lastReceived<RedeemGiftCode>()->cdkey, "YINGXI ");
}

TEST_F(WelfareTest, DoubleTapSendsACodeOnce)
{
	openPage();
	setLatency(0.3);
	tap("btnNumber");
	WelfareUI::getBuiltInstance()->node<EditBox>("edtActiveNum").setText("YINGXI");
	for(int i = 0; i < 2; i++) {
		tap("btnActiveConfirm");
		// The wait after the second tap is longer than the latency, so a wrongly sent second
		// request would have reached the server before the count is read.
		tick(0.75);
	}
	EXPECT_EQ(server().countReceived<RedeemGiftCode>(), 1);
}

TEST_F(WelfareTest, CalendarCardsOpenTheGiftOfTheirDay)
{
	// The fourth card stands for the fourth entry, which is day 7. Card number and day differ
	// there, so the last check can tell which of them is sent.
	server().answer<RequestWelfareGifts>([](Player &, const RequestWelfareGifts &) {
		return WelfareGifts{.seven_login_rewards = {
								{1, TAKEN, EARLY}, {2, CLAIMABLE, EARLY}, {3, EARLY, EARLY}, {7, CLAIMABLE, EARLY}}};
	});
	LoginRewardUI::showDlg();
	ASSERT_TRUE(wait([] { return LoginRewardUI::getBuiltInstance(); }));
	tick(1);
	Node &catalog = LoginRewardUI::getBuiltInstance()->node("nodeCatalog");
	const auto calendarDay = [&](int day) { return catalog.findChild(day); };
	tap(*calendarDay(2)->find("btnCard"));
	tap(*calendarDay(2)->find("btnCard")); // ignored, as the card is still moving
	tick(0.5);
	// Children 10, 11 and 15 of the catalog mark places for the cards. Opening card 2 moves card 1
	// to place 10, and closing it brings card 1 back to place 11.
	EXPECT_EQ(calendarDay(2)->position(), catalog.findChild(11)->position());
	EXPECT_EQ(calendarDay(1)->position(), catalog.findChild(10)->position());
	EXPECT_EQ(calendarDay(4)->position(), catalog.findChild(15)->position());

	the<RewardController>().requestRewardStates(); // other features also request the rewards
	tick(0.2);
	EXPECT_TRUE(calendarDay(2)->find("btnGetReward")->visible()) << "the gift can still be claimed";

	tap(*calendarDay(2)->find("btnCard"));
	tick(0.5);
	EXPECT_EQ(calendarDay(1)->position(), catalog.findChild(11)->position());

	tap(*calendarDay(4)->find("btnCard"));
	tick(0.5);
	tap(*calendarDay(4)->find("btnGetReward"));
	tick(0.2);
	EXPECT_EQ(server().lastReceived<ClaimSevenDayGift>()->day, 7);
}
