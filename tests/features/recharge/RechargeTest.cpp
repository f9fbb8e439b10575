/*
 * Checks purchases from the store screen to the credited gold, along with monthly cards, VIP
 * levels, gifts and bonuses. In the desktop's store, a confirmed purchase sends a notification
 * over simulated HTTP to a simulated operator, whose callback credits the order on the game
 * server, which then tells the client. Tests that don't need the screen call creditOrder
 * themselves. The server's data and the client's controllers are separate, so a tick has to pass
 * before a change on one side shows on the other.
 */
#include "gameserver/Recharge.h"
#include "AlertHand.h"
#include "MemoryHttp.h"
#include "PhoneRecorder.h"
#include "Shown.h"
#include "config/GameCfg.h"
#include "config/tables/RechargeCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/GrownTest.h"
#include "features/arena/ArenaController.h"
#include "features/mail/MailController.h"
#include "features/pack/PackController.h"
#include "features/recharge/PurchaseUI.h"
#include "features/recharge/RechargeController.h"
#include "features/recharge/RechargeUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Mail.h"
#include "gameserver/OperatorSite.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"
#include "ui/UIMgr.h"

namespace {
// The two cards are named by the amount that they cost, which is also how a purchase is credited.
constexpr int VIP_ATTRIBUTE = 39, CARD = 25, GREAT_CARD = 68;

const Shown gold([] { RechargeSuc::showDlg(GoldRecharged{.gold = 300}); });
const Shown card([] { MonthCardSuc::showDlg(MonthCardBought{.gold = 250}); });

// Purchases in the desktop's store. The operator's web site is simulated and credits them.
class RechargeTest : public Grown<GameTest> {
protected:
	RechargeTest()
	{
		// Runs when the operator's site accepts a notification, and its return value goes back to
		// the site.
		site.onPayment = [this](auto &order, int amount, bool monthCard) {
			return creditOrder(server(), order, amount, monthCard);
		};

		the<GameCfg>().recharge_enabled = true;
		the<GameCfg>().purchaseNotificationURL = "http://operator/pay.php";

		http = std::make_shared<MemoryHttp>();
		http->respond = [this](const HttpRequest &request) {
			// The site handles the request before the reply may get lost. A lost reply therefore
			// still leaves the purchase credited, which is the case that could credit it twice.
			const auto page = site.answer("/pay.php", request.post);
			if(lostReplies > 0) {
				lostReplies--;
				// Status 0 stands for no answer at all, unlike an error that the operator sends.
				return HttpAnswer{.status = 0};
			}
			return HttpAnswer{.status = page.status};
		};
		Runtime::current()->provide<Http>(http);
	}

	void openStore()
	{
		RechargeUI::showDlg();
		ASSERT_TRUE(wait([] { return RechargeUI::getBuiltInstance(); }));
		tick(0.3);
	}

	// Buys a card directly on the server and returns how many daily mails it brings. secondsPerDay
	// must match the length of the game's day, or the loop would skip days or check some of them
	// twice.
	int countMonthCardMails(int secondsPerDay = 86400)
	{
		constexpr int MINUTE = 60;
		creditOrder(server(), createOrder(player()), CARD, true);
		tick(MINUTE); // each day is checked a minute after the time of the purchase
		// Runs five days longer than the card lasts, so that a payment too many would be counted
		// too.
		for(int evening = 0; evening < 35; evening++) {
			the<WallClock>().advance(secondsPerDay);
			tick();
		}
		return std::ranges::count(player().data<MailBox>().mails, "月卡", &OpenedMail::title);
	}

	// Sets the level on the server and then pushes it to the client, because each side keeps its
	// own copy.
	void setVip(int level)
	{
		player().role.ga.vip = level;
		player().push(HeroAttributesChanged{{{VIP_ATTRIBUTE, level}}});
		tick(0.1);
	}

	// Rows count from 1 across both pages. Row 6 is the last one on page 1, and row 8 needs page
	// 2. The page must be turned first, as only a visible row can be tapped.
	void tapOffer(int row)
	{
		constexpr int OFFERS_PER_PAGE = 6;
		findList("nodeList").set_page(row > OFFERS_PER_PAGE ? 2 : 1);
		tick(0.3);
		tapRow("nodeList", row);
		tick(0.3);
	}

	OperatorSite site{0};
	std::shared_ptr<MemoryHttp> http;
	int lostReplies = 0; // how many of the operator's next answers get lost
};
}

TEST_F(RechargeTest, ServerCreditsGoldAndMonthCards)
{
	// Row 8 costs 6 and brings 60 gold, doubled the first time only, hence 120 and then 60. Row 3
	// costs 648 and is doubled to 12960. Row 2 is the monthly card, which brings 250 and leaves
	// the VIP level at 5. The cases build on each other, so their order matters.
	struct {
		int offer, creditedGold, vipLevel;
		bool isMonthCard;
	} const cases[] = {{8, 60 + 60, 1, false}, {8, 60, 1, false}, {3, 6480 + 6480, 5, false}, {2, 250, 5, true}};
	for(auto &testCase : cases) {
		const int goldBefore = the<RoleController>().get_gold();
		openStore();
		tapOffer(testCase.offer);
		EXPECT_FALSE(RechargeUI::getInstance()) << "the screen closes when the store opens";

		tapAlertButton("btnOk");
		ASSERT_TRUE(wait([&] {
			return testCase.isMonthCard ? bool(MonthCardSuc::getBuiltInstance())
										: bool(RechargeSuc::getBuiltInstance());
		}));
		EXPECT_EQ(readLabel("ttfGet"), "X " + std::to_string(testCase.creditedGold));
		EXPECT_EQ(the<RoleController>().get_gold(), goldBefore + testCase.creditedGold);
		EXPECT_EQ(the<RoleController>().get_vip(), testCase.vipLevel);

		RechargeSuc::closeDlg();
		MonthCardSuc::closeDlg();
		tick(0.5);
	}

	// The card that was just bought now shows its 30 remaining days in place of an offer.
	openStore();
	EXPECT_EQ(findList("nodeList").get_item(2)->layout().node<Label>("ttfDesc").text(),
			  text("recharge.month_card_desc1", 30));
}

TEST_F(RechargeTest, MonthCardPaysOnThirtyDays)
{
	EXPECT_EQ(countMonthCardMails(), 30);
}

TEST_F(RechargeTest, MonthCardPaysThirtyTimesWhenDaysAreShort)
{
	// A day of 10 minutes has 600 seconds, so each step of the loop is still one day of the game.
	the<Days>().setDayLength(10);
	EXPECT_EQ(countMonthCardMails(600), 30);
}

TEST_F(RechargeTest, MonthCardPaysThirtyTimesWhenDaylightSavingEnds)
{
	constexpr double OCTOBER = 1791606600; // the 10th, half an hour after midnight
	// This zone sets its clocks back on the first Sunday of November, within the 35 simulated
	// days. Until then, each step of 86400 seconds ends shortly after midnight. The step across
	// the change ends an hour earlier by the clock, at about 23:31 on the same calendar day, so
	// that day is checked twice.
	setenv("TZ", "EST5EDT,M3.2.0,M11.1.0", 1);
	// The C library reads the changed variable here.
	tzset();
	the<WallClock>().setTime(OCTOBER);
	tick();
	EXPECT_EQ(countMonthCardMails(), 30);

	// The zone belongs to the whole process, so the tests that follow need the usual one back.
	setenv("TZ", weather().timeZone, 1);
	tzset();
}

TEST_F(RechargeTest, RepeatedRequestOnASlowConnectionOpensOneScreen)
{
	setLatency(3);
	RechargeUI::showDlg();
	tick(5.5); // long enough that the player may tap again
	RechargeUI::showDlg();
	// Long enough for an answer to the second request as well, which must not add another dialog.
	tick(7);
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().size(), 1u);
}

// A double tap buys once. When the operator's answer is lost, the store repeats its notification, which must not credit
// the purchase again.
TEST_F(RechargeTest, PurchaseIsNeitherPaidNorCreditedTwice)
{
	const int goldBefore = the<RoleController>().get_gold();
	openStore();
	// The position is read before the first tap, since that tap may close the list and the row
	// couldn't be looked up any more.
	const Vec2 offerPosition = findList("nodeList").get_item(3)->localToWorld({0, 0});
	tap(offerPosition);
	tap(offerPosition);
	tick(1);
	// Cancels the purchase of the first tap. If the second tap had started another one, its
	// question would still be open afterwards.
	tapAlertButton("btnCancel");
	tick(0.2);
	EXPECT_FALSE(isAlertActive()) << "the second tap starts no purchase";
	EXPECT_EQ(the<RoleController>().get_gold(), goldBefore);

	// The first two replies get lost and the third arrives, which makes three requests for one
	// order.
	lostReplies = 2;
	openStore();
	tapOffer(3);
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return RechargeSuc::getBuiltInstance(); }));
	// Gives the store time for further repetitions, which would show in the number of requests.
	tick(8);
	EXPECT_EQ(http->requests.size(), 3u) << "the store repeats its notification until the operator replies";
	// 648 brings 6480 gold, doubled because the cancelled purchase didn't use up the bonus of the
	// first one.
	EXPECT_EQ(the<RoleController>().get_gold(), goldBefore + 2 * 6480);
	EXPECT_EQ(player().data<Account>().paidOrders.size(), 1u);
}

// The order of the calls to the phone's store matters. The store opens once this screen has closed.
TEST_F(RechargeTest, PhoneStoreGetsTheOrderBeforeItOpens)
{
	const auto phone = std::make_shared<PhoneRecorder>(TargetPlatform::ios);
	Runtime::current()->provide<NativeLayer>(phone);
	phone->returnValues["is_guest_login"] = "true";
	openStore();
	// Drops the calls made while the screen opened, so that the next check sees only those of the
	// tap.
	phone->takeCalls();

	// The first row is a monthly card. The guest check stops the purchase before the phone's store
	// gets an order, and the screen stays open.
	tapOffer(1);
	EXPECT_EQ(phone->takeCalls(), std::vector<std::string>{"is_guest_login"}) << "guests can't buy monthly cards";
	EXPECT_TRUE(RechargeUI::getBuiltInstance());

	tapOffer(8);
	const std::string order = the<RechargeController>().getRechargeInfo().order_id;
	// Type and order come before the call that opens the store. Row 8 is the offer for 6, hence
	// the product's name.
	EXPECT_EQ(phone->takeCalls(),
			  (std::vector<std::string>{"set_recharge_type type=0", "set_new_order_id id='" + order + "'",
										"sdk_enterRechargeCenter num=6 productId='gold6'"}));
}

TEST_F(RechargeTest, EachVipLevelHasAPageAndAGift)
{
	setVip(3);
	openStore();
	tap("btnTequan");
	EXPECT_EQ(readLabel("ttfState"), text("recharge.state2"));
	ListView &pages = findList("nodeShowList");
	EXPECT_EQ(pages.get_cur_page(), 1);

	// The gift of each level is claimed from its own page, and the next page then opens: level 1
	// leads to page 2, level 3 to page 4.
	for(int level = 1; level <= 3; level++) {
		tap(pages.get_item(level)->layout().node("btnGet"));
		tick(0.5);
		EXPECT_EQ(pages.get_cur_page(), level + 1) << "the page of the next gift opens";
	}

	EXPECT_EQ(server().lastReceived<ClaimVipGift>()->vip_lv, 3);
	// Page 4 is open now, so the arrows lead to levels 3 and 5.
	EXPECT_EQ(readLabel("ttfDescPrevLevel"), "3");
	EXPECT_EQ(readLabel("ttfDescNextLevel"), "5");
	// The gift of level 4 is above the player's level 3 and can't be claimed yet.
	EXPECT_FALSE(pages.get_item(4)->layout().node<MenuItem>("btnGet").isEnabled());

	// More taps than there are pages left. From page 4, four of them reach page 8, which is 3 + 5,
	// and the rest must change nothing.
	for(int i = 0; i < 8; i++) {
		tap("btnNextVip");
		tick(0.3);
	}
	EXPECT_EQ(pages.get_cur_page(), 8) << "the pages end five levels above the player's own";

	RechargeUI::closeDlg();
	tick(1.5); // otherwise the new dialog ignores the next tap as a repetition of the last one

	setVip(10);
	openStore();
	EXPECT_FALSE(findVisibleNode("nodeNextVip")) << "there is no next level after the highest one";
	EXPECT_EQ(RechargeUI::getBuiltInstance()->node<Gauge>("sprProcess").percent(), 100);

	// From here on the server refuses each claim.
	server().answer<ClaimVipGift>([](Player &, const ClaimVipGift &) { return VipGiftClaimed{.ret = 1}; });

	tap("btnTequan");
	// The first three gifts are already taken, so the pages open at 4 and this step leads to 5.
	tap("btnNextVip");
	tick(0.3);
	tap(findList("nodeShowList").get_item(5)->layout().node("btnGet"));
	tick(0.3);
	EXPECT_EQ(findList("nodeShowList").get_cur_page(), 5) << "the page stays open after a refusal";
}

TEST_F(RechargeTest, FirstPurchaseBringsAGiftAndHidesItsTownIcon)
{
	the<ActivityCalendar>().allOpen = true;
	player().line->disconnect();
	the<GameSocket>().connect();
	tick(2);
	EXPECT_TRUE(the<Functions>().isOpen(TownOffer::FirstRecharge));

	const auto &mails = player().data<MailBox>().mails;
	// The list is the server's own, so each count includes mails that arrived since the last one.
	const auto countGifts = [&] { return std::ranges::count(mails, "首充大礼", &OpenedMail::title); };
	for(int i = 0; i < 2; i++) {
		creditOrder(server(), createOrder(player()), 6, false);
		tick(0.2);
		// One gift after the first purchase, and still one after the second.
		EXPECT_EQ(countGifts(), 1);
	}
	EXPECT_FALSE(the<Functions>().isOpen(TownOffer::FirstRecharge));
}

TEST_F(RechargeTest, RebateEventsAddBonusGold)
{
	the<ActivityCalendar>().allOpen = true;
	// The purchase of 6 brings 60 gold. At level 0, the first purchase adds 60 and the event 6,
	// together 126. At level 8, the doubling is used up, but the level adds another 6 to the
	// event's bonus, together 72.
	for(const auto &[vipLevel, creditedGold] : {std::pair{0, 60 + 60 + 6}, {8, 60 + 6 + 6}}) {
		setVip(vipLevel);
		const int goldBefore = the<RoleController>().get_gold();
		creditOrder(server(), createOrder(player()), 6, false); // the first purchase is also doubled
		tick(0.2);
		EXPECT_EQ(the<RoleController>().get_gold(), goldBefore + creditedGold) << vipLevel;
	}
}

TEST_F(RechargeTest, VipLevelDecidesHowManyArenaFightsAreForSale)
{
	// The limit is the VIP level plus two: 2, 3 and 12 fights.
	for(auto [vip, fights] : {std::pair{0, 2}, {1, 3}, {10, 12}}) {
		setVip(vip);
		// Asked again for each level, because the number comes with the server's answer.
		the<ArenaController>().query_info();
		tick(0.2);
		EXPECT_EQ(the<ArenaController>().getArenaInfo().remain_buy_times, fights) << vip;
	}
}

TEST_F(RechargeTest, VipLevelEarnedDuringATrialRemainsAfterwards)
{
	constexpr int TRIAL_CARD = 91120001;
	putIntoBag(player(), TRIAL_CARD, 1);
	tick(0.1);
	const auto &bag = player().data<Bag>().goods;
	// A cell of the bag has an id of its own, which use_goods needs in place of the number of the
	// goods.
	const auto card = std::ranges::find_if(bag, [](auto &cell) { return cell.second.goods_id == TRIAL_CARD; });
	the<PackController>().use_goods(card->second.id, 1);
	tick(0.2);
	EXPECT_EQ(the<RoleController>().get_vip(), 1);

	creditOrder(server(), createOrder(player()), 6, false); // earns VIP level 1 for good
	// A day later the trial is over, and only the purchase still justifies the level.
	the<WallClock>().advance(86400);
	tick(0.2);
	EXPECT_EQ(the<RoleController>().get_vip(), 1);
}

TEST_F(RechargeTest, TheFirstPurchaseOfAnAmountIsDoubled)
{
	auto entry = [](int amount, uint8_t flag) { return DATA_RECHARGE_ITEM{amount, flag}; };
	// The amount 6 appears twice, with different flags, to show which entry counts.
	const RechargeState state{.recharge_items = {entry(30, 0), entry(6, 0), entry(6, 1), entry(98, 2), entry(198, 1)}};

	std::map<int, StoreOffer> offers;
	std::vector<int> amounts;
	for(auto &offer : listStoreOffers(state)) {
		// The amounts are kept in a list too, because the map would silently drop a second offer
		// for the same amount.
		amounts.push_back(offer.row->amount);
		offers.emplace(offer.row->amount, offer);
	}

	// The two cards come first, then the other amounts from the largest down. 68, 25, 648 and 328
	// are listed although the server's state doesn't mention them, since the offers come from the
	// table.
	EXPECT_EQ(amounts, (std::vector{68, 25, 648, 328, 198, 98, 30, 6}));
	// The bonus of a first purchase is ten times the amount, so 30 brings 300 extra. Flags 0 and 2
	// still promise it, and flag 1 no longer does. Flag 2 also recommends the offer.
	EXPECT_EQ(offers.at(30).getDescription(), text("recharge.extra_gold_tip2", 300));
	EXPECT_EQ(offers.at(98).getDescription(), text("recharge.extra_gold_tip2", 980));
	EXPECT_EQ(offers.at(6).getDescription(), text("recharge.extra_gold_tip", 0))
		<< "the later of two entries for an amount counts";
	EXPECT_TRUE(offers.at(98).isRecommended());
	EXPECT_FALSE(offers.at(198).isRecommended());
	EXPECT_TRUE(offers.at(CARD).monthCard && offers.at(GREAT_CARD).monthCard);
}
