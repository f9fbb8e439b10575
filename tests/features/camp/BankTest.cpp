/*
 * Tests the bank's exchange of gold for coins: the tables of amounts and prices, the daily limit,
 * and protection from paying by accident. The price rises with each trade, so a tap or touch meant
 * for the old price must not pay the new one. Latency, ignored requests and scripted replies
 * create these situations, and the number of requests that reached the server shows whether a tap
 * counted. That number includes requests the server left unanswered.
 */
#include "WindowPictureTest.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Input.h"
#include "features/camp/BankTerms.h"
#include "features/camp/CampBankUI.h"
#include "features/camp/CampController.h"
#include "features/role/RoleController.h"
#include "gameserver/Progress.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"

namespace {
class BankTest : public GameTest {
protected:
	BankTest() { enterGame(); }

	void openBank()
	{
		tap("btnMoneyExchange");
		EXPECT_TRUE(wait([] { return CampBankUI::getBuiltInstance(); }));
		tick(1);
	}
	void tradeAndWait()
	{

		tap("btnExchange");
		tick(0.1);
		tick(0.5); // taps are ignored until the new price has been visible for a moment
	}
};
}

TEST(BankTerms, CoinsGrowWithTheLevelAndPricesWithEachTrade)
{
	// The amount per level rises as well: level 39 gives 39 * 2400 = 93600, level 40 gives 40 *
	// 3000 = 120000.
	for(auto [level, coins] : {std::pair{1, 2400}, {39, 93600}, {40, 120000}, {99, 504900}, {100, 530000}})
		EXPECT_EQ(coinsPerExchange(level), coins);
	// The trades lie on both sides of the price jumps: the 25th still costs 50 and the 26th costs
	// 100, the 100th costs 100 and the 101st costs 200.
	for(auto [trade, gold] :
		{std::pair{1, 0}, {2, 20}, {3, 30}, {4, 40}, {5, 50}, {25, 50}, {26, 100}, {100, 100}, {101, 200}})
		EXPECT_EQ(exchangePrice(trade), gold) << trade;
}

TEST_F(BankTest, OnlyTheFirstTradeIsFree)
{
	// Makes sure that the second trade, at 20 gold, can be paid.
	giveRewards(*server().onlinePlayers()[0], {{RewardType::eGold, 20}});
	const auto &role = the<RoleController>();
	openBank();
	EXPECT_TRUE(findVisibleNode("nodeFree"));
	const int goldBefore = role.get_gold(), coinsBefore = role.get_coin();
	const int offeredCoins = coinsPerExchange(role.get_lv());
	EXPECT_EQ(readLabel("ttfCoin"), std::to_string(offeredCoins));

	tradeAndWait();
	EXPECT_EQ(role.get_gold(), goldBefore);
	// A trade can pay out a multiple of the offer, so the offer is only the lower limit.
	EXPECT_GE(role.get_coin(), coinsBefore + offeredCoins);
	EXPECT_FALSE(findVisibleNode("nodeFree"));
	EXPECT_EQ(readLabel("ttfGold"), "20");

	tap("btnExchange");
	tap("btnExchange"); // the reply to the first tap is still on its way
	tick(0.3);
	EXPECT_EQ(server().countReceived<ExchangeGoldAtBank>(), 2) << "the second tap doesn't pay again";
	EXPECT_EQ(role.get_gold(), goldBefore - 20);
	EXPECT_EQ(readLabel("ttfGold"), "30");
}

TEST_F(BankTest, TapRightAfterThePriceChangesPaysNothing)
{
	giveRewards(*server().onlinePlayers()[0], {{RewardType::eGold, 20}});
	openBank();
	setLatency(0.4);
	tap("btnExchange");
	// Stops at the very moment the new price appears, so the next tap falls into the short time in
	// which taps are ignored.
	ASSERT_TRUE(wait([&] { return readLabel("ttfGold") == "20"; }));
	tap("btnExchange"); // the player still expects a free trade
	tick(1);
	EXPECT_EQ(server().countReceived<ExchangeGoldAtBank>(), 1);
}

TEST_F(BankTest, TouchThatBeganBeforeThePriceChangedPaysNothing)
{
	giveRewards(*server().onlinePlayers()[0], {{RewardType::eGold, 20}});
	openBank();
	setLatency(0.4);
	const Vec2 buttonPosition = findVisibleNode("btnExchange")->localToWorld({20, 20});
	tap(buttonPosition);
	tick(0.6);
	// The finger goes down while the trade is still shown as free and is lifted only after the
	// price has changed. The release must not count as a tap.
	the<Input>().touchBegan(1, buttonPosition);
	ASSERT_TRUE(wait([&] { return readLabel("ttfGold") == "20"; }));
	the<Input>().touchEnded(1, buttonPosition);
	tick(1);
	EXPECT_EQ(server().countReceived<ExchangeGoldAtBank>(), 1);
}

TEST_F(BankTest, PlayerWithEnoughGoldCanTradeTenTimes)
{
	openBank();
	*currencyAmount(*server().onlinePlayers()[0], RewardType::eGold) = 0;
	// The first trade is free and works without gold. The second costs 20 and opens the alert.
	tradeAndWait();
	tradeAndWait();
	ASSERT_TRUE(currentAlert()) << "an alert opens if the player lacks gold";

	hideAlert();
	// The refused trade must not raise the price.
	EXPECT_EQ(readLabel("ttfGold"), "20");

	giveRewards(*server().onlinePlayers()[0], {{RewardType::eGold, 1000}});
	// Trades 2 to 10 cost 20 + 30 + 40 + 6 * 50 = 390 gold. More than 600 of the 1000 remain, so
	// the next trade fails because of the limit and not for lack of gold.
	for(int i = 0; i < 9; i++)
		tradeAndWait();
	EXPECT_EQ(the<CampController>().get_exchange_times(), 10);

	const int goldBefore = the<RoleController>().get_gold();
	tradeAndWait();
	EXPECT_EQ(the<CampController>().get_exchange_times(), 10);
	EXPECT_EQ(the<RoleController>().get_gold(), goldBefore);
}

TEST_F(BankTest, LostRepliesDoNotBlockFurtherTrades)
{
	setLatency(0); // on a slow connection the hero would walk to the first task after the reconnect
	openBank();
	// The connection breaks after the trade, before its reply.
	server().answer<ExchangeGoldAtBank>([](Player &player, const ExchangeGoldAtBank &) { player.line->disconnect(); });
	tradeAndWait();
	tick(1);
	the<GameSocket>().connect();
	tick(1);

	// The scripted handler above broke the connection without recording a trade, so the count the
	// client asks for is scripted as well.
	server().answer<RequestBankExchangeCount>(
		[](Player &, const RequestBankExchangeCount &) { return BankExchangeCount{1}; });
	openBank();
	EXPECT_EQ(readLabel("ttfGold"), "20") << "the price has risen, although the reply to the first trade got lost";

	server().ignoreMessage<ExchangeGoldAtBank>();
	tradeAndWait();
	// Five seconds without a reply release the button, so the second request goes out. With the
	// one before the reconnect that makes three.
	tick(5);
	tradeAndWait();
	EXPECT_EQ(server().countReceived<ExchangeGoldAtBank>(), 3);

	// Even a reply without coins ends the request, so two trades in a row both reach the server: 3
	// + 2 = 5.
	server().answer<ExchangeGoldAtBank>([](Player &, const ExchangeGoldAtBank &) { return GoldExchangedAtBank(); });
	tick(5);
	tradeAndWait();
	tradeAndWait();
	EXPECT_EQ(server().countReceived<ExchangeGoldAtBank>(), 5) << "requests without a reply don't block later trades";
}

class BankPictureTest : public WindowPictureTest {};
INSTANTIATE_TEST_SUITE_P(Windows, BankPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));

TEST_P(BankPictureTest, BankBeforeAndAfterATrade)
{
	enterGame();
	giveRewards(*server().onlinePlayers()[0], {{RewardType::eGold, 100}});
	// A fixed triple payout makes the pictures repeatable and shows the lucky case.
	server().answer<ExchangeGoldAtBank>([](Player &player, const ExchangeGoldAtBank &) {
		const int coins = coinsPerExchange(player.role.ga.lv) * 3;
		giveRewards(player, {{RewardType::eCoin, coins}});
		return GoldExchangedAtBank{.coin = coins, .mul = 3};
	});
	CampBankUI::showDlg();
	tick(1.5);
	savePictureWithWidth("bank_free");

	tap("btnExchange");
	// Catches the display of the multiplier; the three seconds after it let the display end before
	// the last picture.
	tick(0.7);
	savePictureWithWidth("bank_luck");
	tick(3);
	savePictureWithWidth("bank_paid");
}
