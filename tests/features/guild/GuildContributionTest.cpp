/*
 * Covers donations, worship, the guild shop and the daily reward, including the limits that are
 * renewed at midnight. GuildContributionTest either changes the server's record and lets the
 * client query it, or writes to the client's copy to test only the screen. GuildDailyLimitsTest
 * starts with the day's allowance used up and moves the clock past midnight while a screen is
 * open.
 */
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/guild/GuildTest.h"
#include "features/guild/UnionDonateUI.h"
#include "features/mall/Offer.h"
#include "features/redpacket/RedPacketController.h"
#include "ui/Functions.h"

// What members give to their guild, and what they get for it.
class GuildContributionTest : public GuildTest {
protected:
	// These have to match the server's own limits, because GuildDailyLimitsTest fills the day's
	// counters with them and expects nothing to be left.
	static constexpr int MAX_COINS_PER_DAY = 100000, WORSHIPS_PER_DAY = 3;

	void receiveContribution(int points)
	{
		*currencyAmount(player(), RewardType::eGuildDonate) = points;
		// The client learns the new amount only from the reply to this query, so the tick is
		// needed before a label or mark is checked.
		guild().query_basic_info();
		tick(0.1);
	}
	static bool isGuildIconMarked() { return the<Functions>().isIconMarked(FunctionIDS::Union); }
};

TEST_F(GuildContributionTest, DonationIsLimitedByCoinsAndDailyLimit)
{
	constexpr int COINS_PER_POINT = 20000;
	// The amount is the largest multiple of 20000 within both limits: 50000 owned coins allow
	// 40000, a remaining allowance of 30000 allows 20000, and 10000 coins don't reach a single
	// step.
	const struct {
		int ownedCoins, allowedCoins, donatedCoins;
	} cases[] = {{50000, 100000, 40000}, {100000, 30000, 20000}, {10000, 100000, 0}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.ownedCoins);
		// Both limits are set only in the client's copy, so the test is about what the client
		// offers and requests.
		guild().guild_data.remain_donate_coin = testCase.allowedCoins;
		the<RoleController>().getRoleInfo().coin = testCase.ownedCoins;
		showScreen("UnionDonateUI");
		tap("btnSubCoin");
		EXPECT_EQ(readLabel("ttfAmountCoin"), "0");

		// Four steps would make 80000, more than any case permits, so the limit has to stop the
		// count.
		for(int times = 0; times < 4; times++)
			tap("btnAddCoin");
		EXPECT_EQ(readLabel("ttfAmountCoin"), std::to_string(testCase.donatedCoins));
		EXPECT_EQ(readLabel("ttfGainCoin"), "+" + std::to_string(testCase.donatedCoins / COINS_PER_POINT));

		tap("btnDonate");
		tick();
		// In the last case a request for 0 coins is expected. The request before it had 20000, so
		// it can't be mistaken for the new one.
		EXPECT_EQ(server().lastReceived<DonateCoinsToGuild>()->coin, testCase.donatedCoins);
		UnionDonateUI::closeDlg();
		tick(0.5); // until the reply has arrived, which would close the next screen
	}
}

TEST_F(GuildContributionTest, RepeatedRequestBeforeTheReplyPaysNothing)
{
	constexpr int COINS = 20000, GOLD_WORSHIP = 2, WORSHIP_GOLD = 20, PACKET_GOLD = 100, PACKET_SHARES = 10;
	// A reference to the server's record, which shows the new amounts later, while the old ones
	// are copied below.
	const auto &attributes = player().role.ga;
	const int coinsBefore = attributes.coin, goldBefore = attributes.gold;
	serverGuild().wealth = 1000000;
	// There is no tick between the two rounds, so the second is sent before any reply to the first
	// can arrive.
	for(int tap = 0; tap < 2; tap++) {
		guild().donate_coin(COINS);
		guild().union_gongfeng(GOLD_WORSHIP);
		guild().upgrade_guild();
		redPackets().send_red_packet(PACKET_GOLD, PACKET_SHARES);
	}

	tick(0.5);
	EXPECT_EQ(attributes.coin, coinsBefore - COINS);
	// One worship and one packet cost 20 + 100 = 120 gold. Paying twice would take 240.
	EXPECT_EQ(attributes.gold, goldBefore - WORSHIP_GOLD - PACKET_GOLD);
	EXPECT_EQ(serverGuild().level, 2);
}

TEST_F(GuildContributionTest, ShopPurchaseCostsContribution)
{
	constexpr int CONTRIBUTION = 1260;
	receiveContribution(CONTRIBUTION);
	the<Screens>().show("MallUI", {.number = MallType::TypeUnionMall});
	ASSERT_TRUE(wait([this] { return findVisibleNode("nodeCurrency2"); }));
	const auto shownContribution = [this] {
		constexpr int AMOUNT_TAG = 2;
		return dynamic_cast<Label &>(*findVisibleNode("nodeCurrency2")->findChild(AMOUNT_TAG)).text();
	};
	EXPECT_EQ(shownContribution(), std::to_string(CONTRIBUTION));

	// Buys whatever comes first in the shop. Its price isn't known here, so the label is compared
	// with the client's new amount.
	guild().buy_union_mall_good(guild().getUnionMall().begin()->first, 1);
	ASSERT_TRUE(wait([] { return guildRecord().current_donate < CONTRIBUTION; }));
	EXPECT_EQ(shownContribution(), std::to_string(guildRecord().current_donate));
}

// ---------------------------------------------------------------- the daily reward

TEST_F(GuildContributionTest, WelfareCanBeClaimedOnceADay)
{
	constexpr int CONTRIBUTION = 60, PRICE = 50, REWARD = 20;
	ASSERT_FALSE(isGuildIconMarked()) << "the player can't pay for it yet";
	receiveContribution(CONTRIBUTION);
	EXPECT_TRUE(isGuildIconMarked());

	showScreen("UnionWelfareUI");
	tap("btnGet");
	EXPECT_TRUE(wait([this] { return readLabel("ttfGet") == "已领取"; }));
	EXPECT_FALSE(isDialogButtonEnabled("btnGet"));
	// 60 - 50 + 20 leaves 30 points.
	EXPECT_EQ(readLabel("ttfDonate"), std::to_string(CONTRIBUTION - PRICE + REWARD));
	EXPECT_FALSE(isGuildIconMarked());
}

// ---------------------------------------------------------------- daily limits

// The player has used up everything for today.
class GuildDailyLimitsTest : public GuildContributionTest {
protected:
	GuildDailyLimitsTest()
	{
		constexpr int MINUTES_PER_DAY = 10;
		// With a day of ten minutes, the next midnight is never more than ten real minutes away.
		the<Days>().setDayLength(MINUTES_PER_DAY);
		player().dailyData<GuildDay>() = {
			.donatedCoins = MAX_COINS_PER_DAY, .worships = WORSHIPS_PER_DAY, .welfareClaimed = true};
		guild().query_basic_info();
		tick(0.1);
	}
	void advanceToMidnight()
	{
		// The extra tenth of a second puts the clock past midnight and not just onto it. The open
		// screen then has to update by itself, as the tests don't open it again.
		the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
		tick(0.5);
	}
};

TEST_F(GuildDailyLimitsTest, WelfareCanBeClaimedAgainAfterMidnight)
{
	showScreen("UnionWelfareUI");
	EXPECT_FALSE(isDialogButtonEnabled("btnGet"));
	advanceToMidnight();
	EXPECT_TRUE(isDialogButtonEnabled("btnGet"));
}

TEST_F(GuildDailyLimitsTest, CoinsCanBeDonatedAgainAfterMidnight)
{
	showScreen("UnionDonateUI");
	EXPECT_EQ(readLabel("ttfRemainCoin"), text("union.remain_coin", 0));
	advanceToMidnight();
	EXPECT_EQ(readLabel("ttfRemainCoin"), text("union.remain_coin", MAX_COINS_PER_DAY));
}

TEST_F(GuildDailyLimitsTest, PlayerCanWorshipAgainAfterMidnight)
{
	const auto canWorship = [this] { return dynamic_cast<MenuItem &>(*findVisibleNode("btnMoby")).isEnabled(); };
	showScreen("UnionGfUI");
	EXPECT_FALSE(canWorship());
	advanceToMidnight();
	EXPECT_TRUE(canWorship());
}
