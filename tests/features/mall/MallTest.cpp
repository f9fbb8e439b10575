/*
 * Plays the shop screens as a player would and compares the client's display and requests with the
 * player's state on the test's server. The fixture logs in and grants 1000 gold; a test then opens
 * a shop, taps goods to get the purchase dialog and confirms there. Amounts are read on both
 * sides: the bag and currencies from the server's player, the gold balance and labels from the
 * client. Ticks between the steps let requests, replies and screen changes take effect before the
 * next check.
 */
#include "GameTest.h"
#include "Shown.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/activity/ActivityRecords.h"
#include "features/guild/GuildController.h"
#include "features/mall/MallBuyUI.h"
#include "features/mall/MallController.h"
#include "features/mall/MallUI.h"
#include "features/mall/MallUI2.h"
#include "features/mall/MysticMallController.h"
#include "features/mall/MysticMallUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Days.h"
#include "gameserver/MountGear.h"
#include "gameserver/Progress.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/UIMgr.h"
#include <climits>

namespace {
constexpr int WASHING = 91170001, TOKEN = 91130001, RENAMING = 91240001, BUN = 85100401;

// The index 0 needs 104 to be a known row of this shop, because createOffers leaves out other ids
// and could return an empty list.
const Shown purchase([] { MallBuyUI::showDlg(createOffers(MallType::TypeMall, {{104, 85}})[0], Shop::Event()); });
const Shown forPoints([] { MallUI2::showDlg(ScreenArg{MallType::TypeShootHalberdMall}); });

class MallTest : public GameTest {
protected:
	MallTest()
	{
		// The login has to come first: player() takes the first online player, and there is none
		// before it.
		enterGame();
		giveRewards(player(), {{RewardType::eGold, 1000}});
		tick(0.1);
	}

	Player &player() { return *server().onlinePlayers()[0]; }
	int countInBag(int goodsId) { return player().data<Bag>().count(goodsId); }
	// Reads the client's copy of the balance, whereas countInBag looks at the server's player.
	// After a purchase a test has to tick before it compares this value.
	int gold() { return the<RoleController>().get_gold(); }

	// A goodsId of 0 stands for no particular goods and passes an empty record. Any other id
	// travels as an int in the record, and the shop lists those goods first.
	void openShop(int shop, int goodsId = 0)
	{
		the<Screens>().show("MallUI", {.number = shop, .record = goodsId ? std::any(goodsId) : std::any()});
		EXPECT_TRUE(wait([] { return MallUI::getBuiltInstance(); }));
		// The shop ignores taps on goods while it is still opening, so being built isn't enough;
		// the extra half second lets the opening end.
		tick(0.5);
	}
	// Taps these goods in the open shop. That opens the purchase dialog unless they are sold out.
	void tapGoods(int goodsId)
	{
		auto &shelves = static_cast<List<Offer> &>(findList("nodeList"));
		const auto offers = shelves.get_data();
		const auto offer = std::ranges::find_if(offers, [&](auto &other) { return other.row->goods_id == goodsId; });
		// A failed ASSERT leaves only this helper, not the calling test, which goes on without a
		// dialog.
		ASSERT_NE(offer, offers.end());

		constexpr int OFFERS_PER_PAGE = 6;
		// The index counts from 0, but pages and list items count from 1. The goods at index 7 are
		// on page 7 / 6 + 1 = 2 and are clicked as item 8. The page has to be turned before the
		// click.
		const int index = offer - offers.begin();
		shelves.set_page(index / OFFERS_PER_PAGE + 1);
		tick(0.5);
		shelves.click_item(index + 1, false);
		tick(0.5);
	}
	void tapAndWait(const char *button)
	{
		tap(button);
		tick(0.5);
	}
};

}

TEST_F(MallTest, OffersHaveDiscountedPricesAndLimits)
{
	// The discount is the percentage of the list price that remains: 113 costs 26 at 85 and
	// nothing at 0. With -1 for bought, unitsLeft stays empty and the number of units is uncapped,
	// even for 115, which has a limit text. In the last row one unit is left, yet getMaxUnits
	// gives INT_MAX, so these two results needn't agree.
	struct {
		int id, discount, bought, price;
		std::optional<int> unitsLeft;
		bool isSoldOut;
		const char *limitText;
		int maxUnits;
	} const cases[] = {{101, 50, -1, 10, {}, false, nullptr, INT_MAX},
					   {114, 85, -1, 17, {}, false, nullptr, INT_MAX},
					   {113, 85, -1, 26, {}, false, nullptr, INT_MAX}, // 25.5, rounded up
					   {113, 0, 3, 0, {}, false, nullptr, INT_MAX},
					   {104, 100, 1, 45, 1, false, "mall.zhouxianliang", 1},
					   {115, 100, 5, 18, 0, true, "mall.rixianliang", 0},
					   {115, 100, -1, 18, {}, false, "mall.rixianliang", INT_MAX},
					   {107, 100, 0, 50, 1, false, "mall.xianliang", INT_MAX}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.id);
		const auto offers = createOffers(
			MallType::TypeMall, {{testCase.id, int16_t(testCase.discount), -1, testCase.bought}, {201, 100}, {9, 9}});
		// This has to stop the test on failure, since offers[0] below would be out of range for an
		// empty result.
		ASSERT_EQ(offers.size(), 1u) << "unknown goods and those of other shops are left out";
		const Offer &offer = offers[0];
		EXPECT_EQ(offer.price, testCase.price);
		EXPECT_EQ(offer.unitsLeft, testCase.unitsLeft);
		EXPECT_EQ(offer.soldOut, testCase.isSoldOut);
		// EXPECT_STREQ treats two null pointers as equal, so a nullptr in the table means that no
		// limit text is expected.
		EXPECT_STREQ(getPurchaseLimitTextKey(offer), testCase.limitText);
		EXPECT_EQ(getMaxUnits(offer), testCase.maxUnits);
	}
}

TEST_F(MallTest, PlayerBuysSingleItemAndWholePacks)
{
	openShop(MallType::TypeMall);
	const int goldBefore = gold();
	tapGoods(RENAMING);
	EXPECT_EQ(readLabel("ttfNumber"), "1");

	tapAndWait("btnConfirm");
	EXPECT_EQ(countInBag(RENAMING), 1);
	// The price comes from the change in the client's balance, because the dialog is gone by now.
	// It is needed again for the sum at the end.
	const int firstPrice = goldBefore - gold();
	EXPECT_GT(firstPrice, 0);

	tapGoods(WASHING);
	EXPECT_EQ(readLabel("ttfNumber"), "10") << "the goods are sold in packs of ten";
	tap("btnAdd");
	EXPECT_EQ(readLabel("ttfNumber"), "20");

	// Has to be read before the confirmation closes the dialog. It is the total for all 20 pieces,
	// not the price of one pack.
	const int secondPrice = std::stoi(readLabel("ttfPrice"));
	tap("btnConfirm");
	tap("btnConfirm"); // ignored, as the dialog is closing
	tick(0.5);
	// One request for each of the two kinds of goods; a second confirmation that got through would
	// make it three.
	EXPECT_EQ(server().countReceived<BuyMainShopGoods>(), 2);
	// The label counts pieces, but the request counts packs: 20 pieces in packs of ten are sent as
	// 2.
	EXPECT_EQ(server().lastReceived<BuyMainShopGoods>()->buy_num, 2);
	EXPECT_EQ(countInBag(WASHING), 20);
	EXPECT_EQ(gold(), goldBefore - firstPrice - secondPrice) << "the player pays the displayed prices";
}

TEST_F(MallTest, PricesChangeAtMidnight)
{
	the<Days>().setDayLength(10);
	openShop(MallType::TypeMall);
	const auto listPrices = [this] {
		std::vector<int> prices;
		for(auto &offer : static_cast<List<Offer> &>(findList("nodeList")).get_data())
			prices.push_back(offer.price);
		return prices;
	};

	const auto oldPrices = listPrices();
	// The time left until hour 0 depends on the day length set above. The additional 0.1 puts the
	// clock just past midnight instead of exactly on it.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	const auto newPrices = listPrices();
	EXPECT_NE(newPrices, oldPrices);

	// Fetches the shop's data from the server once more. If the prices stay the same, the open
	// shop had already switched to the right ones at midnight.
	the<MallController>().requestMallInfo();
	tick(0.5);
	EXPECT_EQ(listPrices(), newPrices);
}

TEST_F(MallTest, PurchaseAfterMidnightCostsTheDisplayedPrice)
{
	the<Days>().setDayLength(10);
	openShop(MallType::TypeMall);
	const auto offers = static_cast<List<Offer> &>(findList("nodeList")).get_data();
	// Picks goods that are reduced today, because their price can change when the day does.
	const auto bargain = std::ranges::find_if(offers, [](auto &offer) { return offer.pricePercent < 100; });
	ASSERT_NE(bargain, offers.end());

	tapGoods(bargain->row->goods_id);
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(1);
	// The balance and the price are both read after midnight with the dialog still open, so the
	// price that counts is the one displayed at the moment of confirming.
	const int goldBefore = gold();
	const int price = std::stoi(readLabel("ttfPrice"));
	tapAndWait("btnConfirm");
	EXPECT_EQ(server().countReceived<BuyMainShopGoods>(), 1);
	EXPECT_EQ(gold(), goldBefore - price);
}

TEST_F(MallTest, PurchaseLimitIsEnforced)
{
	openShop(MallType::TypeMall, BUN);
	EXPECT_EQ(static_cast<List<Offer> &>(findList("nodeList")).get_data()[0].row->goods_id, BUN)
		<< "the requested goods are listed first";

	tapGoods(BUN);
	// Seven taps are more than the limit permits, so the number has to stop at 5 instead of
	// counting on.
	for(int i = 0; i < 7; i++)
		tap("btnAdd");
	EXPECT_EQ(readLabel("ttfNumber"), "5");

	tapAndWait("btnConfirm");
	EXPECT_TRUE(static_cast<List<Offer> &>(findList("nodeList")).get_data()[0].soldOut);
	tapGoods(BUN);
	// tapGoods has waited half a second after the click, so a dialog would exist by now if
	// sold-out goods could open one.
	EXPECT_FALSE(MallBuyUI::getInstance());
}

TEST_F(MallTest, RechargeIsOfferedWhenGoldIsLacking)
{
	*currencyAmount(player(), RewardType::eGold) = 5;
	// The line above changes just the server's amount. This message brings the client to the same
	// 5 gold, and from its own balance the client decides to offer a recharge instead of sending a
	// request.
	sendCurrencyAmount(player(), RewardType::eGold);
	openShop(MallType::TypeMall);
	tapGoods(RENAMING);
	tapAndWait("btnConfirm");
	EXPECT_EQ(server().countReceived<BuyMainShopGoods>(), 0);
	EXPECT_FALSE(MallBuyUI::getInstance());
	EXPECT_TRUE(currentAlert()) << "an alert offers to recharge";
}

TEST_F(MallTest, EachShopChargesItsOwnCurrency)
{
	struct {
		int shop, currency, goods;
	} const cases[] = {{MallType::TypeUnionMall, RewardType::eGuildDonate, WASHING},
					   {MallType::TypeArenaMall, RewardType::eArenaPoint, WASHING},
					   {MallType::TypeRichMall, RewardType::eRichPoint, 91290001}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.shop);
		*currencyAmount(player(), testCase.currency) = 700;
		// The client has its own figure for guild donations in the guild data, so it is set to the
		// same 700 as the server's. Otherwise the comparison of both balances below would start
		// from different amounts.
		if(testCase.currency == RewardType::eGuildDonate)
			the<GuildController>().guild_data.current_donate = 700;
		openShop(testCase.shop);
		tapGoods(testCase.goods);
		const int cost = std::stoi(readLabel("ttfPrice"));
		tapAndWait("btnConfirm");
		EXPECT_EQ(*currencyAmount(player(), testCase.currency), 700 - cost);
		EXPECT_EQ(getCurrencyBalance(testCase.currency), 700 - cost);

		// The shop has to be gone before the next round, or the wait in openShop would be
		// satisfied at once by the old screen.
		MallUI::closeDlg();
		tick(0.5);
	}
}

// A link has led from the shop to the arena, whose screen now covers the shop.
TEST_F(MallTest, ArenaShopOpensEvenIfAnotherShopIsOpenBelow)
{
	openShop(MallType::TypeMall);
	the<Screens>().show("ArenaUI");
	tick(1);
	openShop(MallType::TypeArenaMall); // as the shop button of the arena does
	// The last dialog in the list is the top one, so the shop has to lie above the arena screen
	// now. The next check makes sure that its offers have changed too, not just its position.
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), MallUI::getBuiltInstance()->dialog());
	EXPECT_EQ(static_cast<List<Offer> &>(findList("nodeList")).get_data()[0].row->shop_type, MallType::TypeArenaMall);
}

TEST_F(MallTest, MountGearCannotBeBoughtWhenItsBagIsFull)
{
	constexpr int REINS = 417, PRICE = 600;
	giveRewards(player(), {{RewardType::eArenaPoint, PRICE}});
	auto &gear = player().data<MountGear>();
	// The number of free cells drives both rounds. With 0 cells the server refuses, so all 600
	// points remain and no gear arrives; with 1 cell the points drop to 0 and one piece is stored.
	for(gear.cells = 0; gear.cells < 2; gear.cells++) {
		// Sent directly through the socket, without any screen, so it is the server's own check
		// that is tested.
		the<GameSocket>().send(BuyArenaGoods{.shop_id = REINS, .buy_num = 1});
		tick(0.3);
		EXPECT_EQ(*currencyAmount(player(), RewardType::eArenaPoint), gear.cells ? 0 : PRICE);
		EXPECT_EQ(gear.goods.size(), size_t(gear.cells));
	}
}

TEST_F(MallTest, EventShopsChargeEventPoints)
{
	constexpr int EXCHANGE = 511;
	the<ActivityCalendar>().allOpen = true;
	// The suite id 7 has to travel from this record through the screen into the purchase request,
	// where the end of the test looks for it.
	Activity halberd;
	halberd.act_suite_id = 7;
	halberd.act_ins_id = 281;
	const std::pair<int, std::function<void()>> shops[] = {
		{RewardType::eShootHalberdPoint,
		 [&] { the<Screens>().show("MallUI2", {.number = MallType::TypeShootHalberdMall, .record = halberd}); }},
		{RewardType::eRechargePoint, [&] {
			 // This shop is reached through its activity's page, so the activity id in the request
			 // has to come from there and not from a record made by the test.
			 the<Screens>().show("ShowActivities", {EXCHANGE});
			 EXPECT_TRUE(wait([this] { return findVisibleNode("btnGo"); }));
			 tick(1);
			 tap("btnGo");
		 }}};
	for(auto &[currency, show] : shops) {
		SCOPED_TRACE(currency);
		*currencyAmount(player(), currency) = 1000;
		show();
		ASSERT_TRUE(wait([] { return MallUI2::getBuiltInstance(); }));
		tick(0.5);
		EXPECT_EQ(readLabel("labelPoints"), "1000");

		tapRow("nodeList", 1);
		const int cost = std::stoi(readLabel("ttfPrice"));
		tapAndWait("btnConfirm");
		EXPECT_EQ(readLabel("labelPoints"), std::to_string(1000 - cost));

		MallUI2::closeDlg();
		tick(0.5);
	}

	EXPECT_EQ(server().lastReceived<BuyHalberdGoods>()->act_suite_id, 7);
	EXPECT_EQ(server().lastReceived<BuyRechargeShopGoods>()->act_ins_id, EXCHANGE);
	// One request comes from opening the shop and the other follows the purchase.
	EXPECT_EQ(server().countReceived<RequestRechargeShopGoods>(), 2)
		<< "the purchase counts are requested again after a purchase";
}

TEST_F(MallTest, MerchantGoodsChangeOnRefreshAndAfterTwoHours)
{
	// A single token pays for exactly one refresh. The next one costs gold and therefore takes the
	// path with the confirmation.
	putIntoBag(player(), TOKEN, 1);
	MysticMallUI::showDlg();
	ASSERT_TRUE(wait([] { return MysticMallUI::getBuiltInstance(); }));
	tick(0.5);
	const auto &merchant = the<MysticMallController>();
	// Reads the controller anew on each call, so lists taken before and after a refresh can be
	// compared.
	const auto getItemIds = [&] {
		std::vector<int> ids;
		for(auto &[cell, item] : merchant.getMysticMallInfo())
			ids.push_back(item.id);
		return ids;
	};

	const auto firstItems = getItemIds();
	EXPECT_EQ(firstItems.size(), 6u);
	EXPECT_EQ(readLabel("ttfToolsNum"), "1");
	// Only the first five characters are compared, as the countdown may have run on in the rest of
	// the text.
	EXPECT_EQ(readLabel("ttfRemainRTime").substr(0, 5), "02:00");

	tap("btnRefresh");
	tap("btnRefresh"); // ignored: a quick second tap
	tick(0.5);
	EXPECT_EQ(server().countReceived<RefreshMysticGoods>(), 1);
	EXPECT_NE(getItemIds(), firstItems);
	EXPECT_EQ(readLabel("ttfToolsNum"), "0");

	tapAndWait("btnRefresh");
	EXPECT_EQ(server().countReceived<RefreshMysticGoods>(), 1) << "the refresh for gold needs a confirmation";
	tapAndWait("btnOk");
	EXPECT_EQ(server().countReceived<RefreshMysticGoods>(), 2);

	const auto secondItems = getItemIds();
	the<WallClock>().advance(2 * 3600);
	tick(1);
	// The new goods have to be requested, because an open screen keeps the old ones when the two
	// hours are over.
	the<MysticMallController>().requestMysticMallInfo();
	tick(0.5);
	EXPECT_NE(getItemIds(), secondItems) << "the merchant has new goods after two hours";
}

TEST_F(MallTest, MerchantSellsEachItemOnce)
{
	giveRewards(player(), {{RewardType::eFightingSpirit, 1000}});
	MysticMallUI::showDlg();
	ASSERT_TRUE(wait([] { return MysticMallUI::getBuiltInstance(); }));
	tick(0.5);
	ListView &itemList = findList("nodeList");
	tap(itemList.get_item(1)->layout().node("btnBuy"));
	tick(0.5);
	ASSERT_TRUE(currentAlert());

	tapAndWait("btnOk");
	EXPECT_EQ(server().countReceived<BuyMysticGoods>(), 1);
	// Cells count from 1, and a buy_state of 1 marks goods as bought. The button of that row has
	// to be disabled as well.
	EXPECT_EQ(the<MysticMallController>().getMysticMallInfo().at(1).buy_state, 1);
	EXPECT_FALSE(itemList.get_item(1)->layout().node<MenuItem>("btnBuy").isEnabled());

	the<WallClock>().advance(2 * 3600);
	tick(1); // the server has new goods, but the screen still shows the old ones
	const auto oldItemId = the<MysticMallController>().getMysticMallInfo().at(2).id;
	tap(itemList.get_item(2)->layout().node("btnBuy"));
	tick(0.5);
	tapAndWait("btnOk");
	EXPECT_EQ(the<MysticMallController>().getMysticMallInfo().at(2).buy_state, 0)
		<< "goods that the player hasn't seen aren't bought";
	// Although the purchase is refused, the client has to end up with the server's current goods,
	// so the id in cell 2 differs from the one that was tapped.
	EXPECT_NE(the<MysticMallController>().getMysticMallInfo().at(2).id, oldItemId);
}

TEST_F(MallTest, PurchaseIsCancelledWhenGoodsWereReplaced)
{
	putIntoBag(player(), TOKEN, 1);
	giveRewards(player(), {{RewardType::eFightingSpirit, 1000}});
	MysticMallUI::showDlg();
	ASSERT_TRUE(wait([] { return MysticMallUI::getBuiltInstance(); }));
	tick(0.5);
	const auto getFirstItemId = [] { return the<MysticMallController>().getMysticMallInfo().at(1).id; };
	const int chosenId = getFirstItemId();
	// The delay leaves time to tap the buy button while the reply to the refresh is under way. The
	// confirmation then refers to the old item, and the goods change beneath it during the
	// following tick.
	setLatency(0.4);
	tap("btnRefresh");
	tap(findList("nodeList").get_item(1)->layout().node("btnBuy"));
	tick(2);
	// Without replaced goods the rest would prove nothing, so the test stops here in that case.
	ASSERT_NE(getFirstItemId(), chosenId);

	tapAndWait("btnOk");
	tick(1);
	EXPECT_EQ(server().countReceived<BuyMysticGoods>(), 0) << "no purchase is sent for goods that were replaced";
}

TEST_F(MallTest, SecondTapWhileShopOpensSelectsNoItem)
{
	openShop(MallType::TypeMall);
	// Stands for an icon of the town in the same place.
	const Vec2 icon = findList("nodeList").get_item(1)->localToWorld({0, 0});
	MallUI::closeDlg();
	tick(0.5);
	setLatency(0.3);
	tap(icon);
	MallUI::showDlg(ScreenArg{MallType::TypeMall});
	ASSERT_TRUE(wait([] { return MallUI::getBuiltInstance(); }));
	// Half of the time that openShop waits, so this tap falls into the opening of the shop.
	tick(0.25);
	tap(icon);
	EXPECT_FALSE(MallBuyUI::getInstance());

	// The same tap works half a second later, which proves that the position does hit an item and
	// that the earlier tap was ignored because of its timing.
	tick(0.5);
	tap(icon);
	EXPECT_TRUE(MallBuyUI::getInstance());
}

TEST_F(MallTest, RepeatedPurchaseBeforeReplyIsPaidOnce)
{
	openShop(MallType::TypeMall);
	// The second confirmation follows the first by 1.5 seconds: 0.5 in tapAndWait and 1 in
	// tapGoods. The test depends on the first reply being still outstanding then.
	setLatency(1);
	for(int times = 0; times < 2; times++) {
		tapGoods(RENAMING);
		tapAndWait("btnConfirm");
	}
	tick(3);
	EXPECT_EQ(countInBag(RENAMING), 1);
}

// The server takes the gold, but its reply is lost. After the reconnect the client shows the new balance and must not
// repeat the purchase.
TEST_F(MallTest, PurchaseWithLostReplyIsNotRepeated)
{
	openShop(MallType::TypeMall);
	tapGoods(RENAMING);
	// This answer replaces the normal handling: it takes 200 gold, hands out no goods and cuts the
	// line before any reply.
	server().answer<BuyMainShopGoods>([](Player &player, const BuyMainShopGoods &) {
		pay(player, RewardType::eGold, 200);
		player.line->disconnect();
	});
	tapAndWait("btnConfirm");
	the<GameSocket>().connect();
	tick(2);
	EXPECT_EQ(server().countReceived<BuyMainShopGoods>(), 1);
	// The server's amount is the reference, since the client never learned the cost from a reply.
	EXPECT_EQ(gold(), *currencyAmount(player(), RewardType::eGold));
}
