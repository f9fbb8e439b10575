/*
 * Plays the offer and event screens as a player would, then compares the labels and buttons with
 * the messages the server received and with the player's data. Payments are booked on the server's
 * player with countRechargeForEvents, while taps travel from the screen to the server and back, so
 * a tick has to pass before a result is read. Controllers hand out live references, which is why
 * starting values are copied into plain ints before something is bought. Tests about event dates
 * move the clock and the calendar themselves; others replace or drop single replies to reach rare
 * states.
 */
#include "gameserver/Offers.h"
#include "AlertHand.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "features/GrownTest.h"
#include "features/offers/LimitedTimePurchaseUI.h"
#include "features/offers/OffersController.h"
#include "features/offers/OneRmbActUI.h"
#include "features/offers/SmallRechargeRewardUI.h"
#include "features/offers/TenYuanActivityUI.h"
#include "features/revels/DoubleSevenActUI.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Mail.h"
#include "net/GameSocket.h"
#include "ui/ScreenLock.h"

namespace {
class OffersTest : public Grown<GameTest> {
protected:
	OffersTest() { the<ActivityCalendar>().allOpen = true; }
	// A failed ASSERT leaves just this helper, not the calling test, so the lines after a call
	// still run when the screen was not built. The last half second gives the finished screen time
	// to fill in its data before labels are read.
	template <class UI> void openOffer()
	{
		tick(0.2); // the server tells the client which events are open
		the<Screens>().show(UI::NAME);
		ASSERT_TRUE(wait([] { return UI::getBuiltInstance(); }));
		tick(0.5);
	}
	// The pause lets the request and its reply pass before the next check. Two calls in a row are
	// therefore about 0.3 seconds apart.
	void tapAndWait(const std::string &button)
	{
		tap(button);
		tick(0.3);
	}
	// Needs a visible nodeTime, as the result is dereferenced at once, and depends on the time
	// label being found there under 4.
	std::string shownTimeLeft() { return static_cast<Label *>(findVisibleNode("nodeTime")->findChild(4))->text(); }
	// Hands the message straight to the client as if it had arrived from the network. The server's
	// own state stays as it was.
	template <ServerMessage M> void receive(const M &message) { the<GameSocket>().dispatchMessage(message); }
};
}

TEST_F(OffersTest, LimitedSaleOffersTheNextItemUntilNothingIsLeft)
{
	setLatency(0); // no latency, so that the second taps count as quick ones
	openOffer<LimitedTimePurchaseUI>();
	EXPECT_TRUE(findVisibleNode("btnNext"));
	EXPECT_FALSE(findVisibleNode("btnPre"));
	EXPECT_TRUE(findVisibleNode("nodeRecharging"));

	// A live reference: it shows the next amount, price and remaining count as replies arrive. The
	// old amount is copied for that reason; compared through the reference it would equal itself.
	const auto &sale = the<OffersController>().getLimitedSale();
	const int oldAmount = sale.cur_charge_money;
	tapAndWait("btnChange");
	EXPECT_NE(sale.cur_charge_money, oldAmount) << "the button offers another amount";

	// One of three recharges is paid here, so two remain.
	countRechargeForEvents(player(), sale.cur_charge_money);
	tick(0.2);
	EXPECT_EQ(sale.remain_charge, 2);

	tapAndWait("btnNext");
	EXPECT_FALSE(findVisibleNode("btnNext"));

	// Both the price and the number of offers are copied before the loop, because the sale moves
	// on to the next item after a purchase.
	const int goldBefore = player().role.ga.gold, price = sale.cur_consume_gold;
	const int offerCount = sale.remain_consume;
	for(int offer = 0; offer < offerCount; offer++) {
		EXPECT_TRUE(findVisibleNode("nodePurchasing"));
		tapAndWait("btnBuy");
		// After the last purchase the button may be gone, so its visibility is checked before the
		// second tap.
		if(findVisibleNode("btnBuy"))
			tapAndWait("btnBuy"); // a quick second tap must not buy the next offer
		// The announcement must be closed first, or the next round would look for the purchase
		// button while another dialog is open.
		if(DialogUI *announcement = the<Screens>().findScreen("GetSpecialShowUI")) { // of rare goods
			announcement->hideDlg();
			tick(1);
		}
	}

	// The number of messages equals the number of offers although the loop may tap twice per
	// offer, so the quick taps sent nothing.
	EXPECT_EQ(server().countReceived<BuyLimitedOffer>(), offerCount);
	// Strictly less than the gold left after the first price: the later offers must have cost gold
	// too.
	EXPECT_LT(player().role.ga.gold, goldBefore - price);
	EXPECT_TRUE(findVisibleNode("labelPurchased"));

	LimitedTimePurchaseUI::closeDlg();
	tick(1);
	openOffer<LimitedTimePurchaseUI>();
	EXPECT_FALSE(findVisibleNode("menuPageChange"))
		<< "the page buttons are hidden once one of the two sales has ended";
}

TEST_F(OffersTest, EachRechargeOfferIsSoldOnce)
{
	openOffer<LimitedTimePurchaseUI>();
	// Starts from a changed amount, so the sale has to find the unsold ones from there and not
	// just follow its initial order.
	tapAndWait("btnChange");

	const auto &sale = the<OffersController>().getLimitedSale();
	std::set<int> soldAmounts;
	for(int offer = 0; offer < 3; offer++) {
		// Stored before the payment, since the payment replaces the current amount. Three rounds
		// giving three different values prove that no amount came twice.
		soldAmounts.insert(sale.cur_charge_money);
		countRechargeForEvents(player(), sale.cur_charge_money);
		tick(0.2);
	}
	EXPECT_EQ(soldAmounts, (std::set{6, 30, 68}));
	EXPECT_EQ(sale.remain_charge, 0);
}

TEST_F(OffersTest, SecondTapBeforeReplyBuysNothing)
{
	openOffer<LimitedTimePurchaseUI>();
	tapAndWait("btnNext");
	// The request is counted but gets no reply, which keeps the first purchase pending during the
	// second tap.
	server().ignoreMessage<BuyLimitedOffer>();
	tapAndWait("btnBuy");
	tapAndWait("btnBuy");
	EXPECT_EQ(server().countReceived<BuyLimitedOffer>(), 1);
	// Long enough for the client to give up waiting. A block that ended only with a reply would
	// leave the button dead here.
	tick(5);
	tapAndWait("btnBuy");
	EXPECT_EQ(server().countReceived<BuyLimitedOffer>(), 2) << "the purchase can be repeated after its reply was lost";
}

TEST_F(OffersTest, LimitedSaleCountdownStopsAtZero)
{
	// Must be in place before the screen opens and asks for the sale. Fields other than the three
	// seconds keep their defaults, so no recharge remains and the screen goes straight to the
	// purchases.
	server().answer<RequestLimitedSale>(
		[](Player &, const RequestLimitedSale &) { return LimitedSale{.remain_sec = 3}; });
	openOffer<LimitedTimePurchaseUI>();
	EXPECT_EQ(shownTimeLeft(), "03");
	tick(1);
	EXPECT_EQ(shownTimeLeft(), "02");
	// Five seconds pass with two left, so a countdown without a lower limit would go below zero.
	tick(5);
	EXPECT_EQ(shownTimeLeft(), "00");
	EXPECT_TRUE(findVisibleNode("labelPurchased")) << "the screen opens at the purchases if no recharge is left";
}

TEST_F(OffersTest, ScreenCountsTheRechargesOfTheDay)
{
	// The screen shows the recharge that comes next: 0 paid shows 1 and 2 paid show 3. With 3 paid
	// the number stays at 3, and the reward counts as claimed.
	const struct {
		int recharges, displayedNumber;
		bool isClaimed;
	} cases[] = {{0, 1, false}, {2, 3, false}, {3, 3, true}};
	// Keeps counting across the cases, so they add 0, 2 and 1 payments and must stay in ascending
	// order.
	int recharges = 0;
	for(auto &testCase : cases) {
		for(; recharges < testCase.recharges; recharges++)
			countRechargeForEvents(player(), 6);
		openOffer<SmallRechargeRewardUI>();
		EXPECT_EQ(readLabel("labelTimes"), text("show_activity.small_recharge_the_times", testCase.displayedNumber));
		EXPECT_EQ(findVisibleNode("nodeHaveGot") != nullptr, testCase.isClaimed);
		EXPECT_EQ(readLabel("labelRemainTimes"), std::to_string(3 - testCase.recharges));
		SmallRechargeRewardUI::closeDlg();
		tick(1);
	}

	openOffer<SmallRechargeRewardUI>();
	// All three recharges are done, so the screen opens at 3 and one step back leads to 2.
	tapAndWait("btnPre");
	EXPECT_EQ(readLabel("labelTimes"), text("show_activity.small_recharge_the_times", 2));

	tapAndWait("btnRules");
	tapAndWait("btnPre"); // ignored, as the rules cover this button
	EXPECT_EQ(readLabel("labelTimes"), text("show_activity.small_recharge_the_times", 2));

	tapAndWait("btnCloseRules");
	EXPECT_FALSE(findVisibleNode("nodeRules"));
}

TEST_F(OffersTest, GiftsCanBeClaimedAfterPayment)
{
	openOffer<OneRmbActUI>();
	EXPECT_TRUE(isDialogButtonEnabled("btnRecharge"));
	// Before the payment the button is visible but disabled, unlike a claimed gift, which shows
	// sprGot.
	EXPECT_FALSE(static_cast<MenuItem *>(findVisibleNode("btnGet"))->isEnabled());

	tapAndWait("btnRecharge");
	EXPECT_FALSE(OneRmbActUI::getBuiltInstance()) << "the screen closes before the store opens";

	countRechargeForEvents(player(), 1);
	tick(1);
	openOffer<OneRmbActUI>();
	EXPECT_FALSE(isDialogButtonEnabled("btnRecharge"));

	auto &gifts = findList("nodeReward");
	tap(*gifts.get_item(1)->find("btnGet"));
	tick(0.3);
	// Claiming marks just the tapped gift; the next one keeps its button.
	EXPECT_TRUE(gifts.get_item(1)->find("sprGot")->visible());
	EXPECT_TRUE(gifts.get_item(2)->find("btnGet")->visible());
}

TEST_F(OffersTest, OneYuanGiftCanBeBoughtAgainInTheNextEvent)
{
	constexpr double SPRING = 1801915200, AUGUST = 1817812800; // 2027-02-06 and 2027-08-09, at noon
	// With allOpen off, the clock decides which event is running, so the two payments fall into
	// different events.
	the<ActivityCalendar>().allOpen = false;
	the<WallClock>().setTime(SPRING);
	countRechargeForEvents(player(), 1);
	the<WallClock>().setTime(AUGUST);
	openOffer<OneRmbActUI>();
	EXPECT_TRUE(isDialogButtonEnabled("btnRecharge"));
	countRechargeForEvents(player(), 1);
	// The payment made in spring must neither block the August purchase nor count towards it. One
	// unclaimed reward comes from the second payment.
	EXPECT_EQ(makeActivityInfo(player(), ActivityKind::oneYuan)->exist_untakereward, 1);
}

TEST_F(OffersTest, ContactNumberIsAcceptedOnlyAfterTenYuanPayment)
{
	openOffer<TenYuanActivityUI>();
	tapAndWait("btnCommit");
	EXPECT_FALSE(isAlertActive()) << "no alert asks to confirm an empty number";

	static_cast<EditBox *>(findVisibleNode("edtNumber"))->setText("1234567");
	tapAndWait("btnCommit");
	EXPECT_EQ(alertText(), text("show_activity.commit_qq_number_confirm", "1234567"));

	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_TRUE(TenYuanActivityUI::getBuiltInstance()) << "the server refuses a number without a payment";

	countRechargeForEvents(player(), 10);
	// The number is not typed again: the refused attempt left it in the box, and the server
	// receives it from there.
	tapAndWait("btnCommit");
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_EQ(server().lastReceived<LeaveQQNumber>()->qq_string, "1234567");
	EXPECT_FALSE(TenYuanActivityUI::getBuiltInstance());
}

TEST_F(OffersTest, CompletedMagpieBridgeStartsAgain)
{
	const auto countBirds = [this] {
		int visibleBirds = 0;
		for(int bird = 1; bird <= 15; bird++)
			if(findVisibleNode("sprMagpie" + std::to_string(bird)))
				visibleBirds++;
		return visibleBirds;
	};

	openOffer<DoubleSevenActUI>();
	// Progress is the remainder of the current bridge: 2500 of 1000 leaves 500, and half of the 15
	// birds, 7.5, appears as 8. An exactly completed bridge starts again at 0. The last case
	// checks that a requirement of 0 causes no division by zero.
	const struct {
		int submitted, required;
		const char *progress;
		int birds;
	} cases[] = {{2500, 1000, "500/1000", 8}, {1000, 1000, "0/1000", 0}, {7, 0, "0/0", 0}};
	for(auto &testCase : cases) {
		receive(DoubleSevenState{.all_req = testCase.required, .all_submit = testCase.submitted});
		EXPECT_EQ(readLabel("ttfPer"), testCase.progress);
		EXPECT_EQ(countBirds(), testCase.birds);
	}

	putIntoBag(player(), 91410004, 1);
	tapAndWait("btnCommit");
	EXPECT_EQ(readLabel("ttfCurCommit"), "1");

	tapAndWait("btnCommit"); // the player has no lanterns left
	EXPECT_EQ(readLabel("ttfCurCommit"), "1");
	// The second request did reach the server, so it is the server that refuses it and the count
	// stays at 1.
	EXPECT_EQ(server().countReceived<SubmitLantern>(), 2);

	the<WallClock>().advance(10 * 3600); // meanwhile other players submit the rest
	tick(0.2);
	EXPECT_EQ(std::ranges::count(player().data<MailBox>().mails, "鹊桥", &OpenedMail::title), 1)
		<< "the completed bridge is rewarded by one mail";
}

TEST_F(OffersTest, MagpieBridgeIsCompletedWhileTheGameIsClosed)
{
	tick(0.2);
	player().line->disconnect();
	// The connection is closed before the server is replaced, and the clock moves before the
	// client returns, so the ten hours pass with nobody online. The mails are then read from the
	// new server's player.
	const auto newServer = restartServer(server());
	the<WallClock>().advance(10 * 3600);
	the<GameSocket>().connect();
	tick(2);
	const auto &mails = newServer->onlinePlayers().at(0)->data<MailBox>().mails;
	EXPECT_EQ(std::ranges::count(mails, "鹊桥", &OpenedMail::title), 1);
}

TEST_F(OffersTest, MagpieBridgeGivesNothingForTheTimeBetweenTwoEvents)
{
	// The time has to pass while the event is closed. Opening the calendar before the clock
	// advances would turn this into an ordinary completed bridge.
	the<ActivityCalendar>().allOpen = false;
	tick(0.2);
	player().line->disconnect();
	the<WallClock>().advance(10 * 3600);
	the<ActivityCalendar>().allOpen = true;
	the<GameSocket>().connect();
	tick(2);
	EXPECT_EQ(std::ranges::count(player().data<MailBox>().mails, "鹊桥", &OpenedMail::title), 0);
}

TEST_F(OffersTest, EachMagpieEventRewardsThePlayersOwnLanterns)
{
	constexpr int LANTERN = 91410004, REQUIRED = 10, GOLD = 20;
	for(int event = 0; event < 2; event++) {
		the<ActivityCalendar>().allOpen = true;
		tick(0.2);
		// Read anew in both rounds, so the second event must pay its 20 gold again; a lantern
		// count carried over from the first would miss the reward.
		const int goldBefore = player().role.ga.gold;
		putIntoBag(player(), LANTERN, REQUIRED);
		for(int lantern = 0; lantern < REQUIRED; lantern++)
			the<GameSocket>().send(SubmitLantern{});
		tick(0.2);
		EXPECT_EQ(player().role.ga.gold, goldBefore + GOLD);

		the<ActivityCalendar>().allOpen = false;
		// Lets the server notice that the event is over. Without this pause the two rounds would
		// look like one long event.
		tick(0.2);
	}
}

// A request may be refused, get lost, or be answered after the screen was closed. The player can always continue.
TEST_F(OffersTest, PlayerCanContinueAfterAnyFailedReply)
{
	// A refusal is answered at once. Lost and late requests both get no answer at first; a late
	// one is followed by a reply after the screen has closed.
	enum ReplyFate { refused, lost, late };
	// The request argument serves only to deduce its type, while the reply argument also supplies
	// the refusal.
	const auto expectUsable = [this]<ClientMessage Request, ServerMessage Reply>(
								  const char *screen, const char *button, ReplyFate fate, Request, Reply refusal) {
		SCOPED_TRACE(screen);
		// Captures by copy, because the server keeps this handler after the parameters of the call
		// are gone.
		server().answer<Request>(
			[=](Player &, const Request &) { return fate == refused ? std::optional(refusal) : std::nullopt; });
		the<Screens>().show(screen);
		ASSERT_TRUE(
			wait([&] { return the<Screens>().findScreen(screen) && the<Screens>().findScreen(screen)->isBuilt(); }));
		tick(0.5);
		tapAndWait(button);
		EXPECT_FALSE(the<ScreenLock>().isLocked());

		the<Screens>().findScreen(screen)->hideDlg();
		tick(1);
		// The reply now meets a closed screen and must not touch its controls.
		if(fate == late)
			receive(Reply());
		tick(0.5);
	};
	for(const ReplyFate fate : {refused, lost, late}) {
		SCOPED_TRACE(fate);
		expectUsable("LimitedTimePurchaseUI", "btnChange", fate, ChangeLimitedRecharge(), LimitedRecharge());
		expectUsable("DoubleSevenActUI", "btnCommit", fate, SubmitLantern(), LanternSubmitted{.ret = 1});
	}
}
