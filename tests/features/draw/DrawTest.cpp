/*
 * Tests the draw screen and the server's lottery rules together. Most tests open the screen with
 * openWithVip, slide a pool's buttons in with openPool, draw, and wait for the animation to end.
 * Others send requests through the socket or the controller to test prizes and counters without
 * the screen. Server replies are replaced where a test needs certain prizes, a refusal or a lost
 * connection. Payments and prizes are checked on the server's role, and texts and buttons on the
 * stage.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "core/MultiLang.h"
#include "engine/Audio.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/draw/DrawRewardUI.h"
#include "features/draw/DrawStage.h"
#include "features/draw/DrawUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Activities.h"
#include "gameserver/Days.h"
#include "gameserver/Lottery.h"
#include "gameserver/SacredWeapons.h"
#include "net/GameSocket.h"
#include "ui/Functions.h"

namespace {
constexpr int BELL = 89010001, PESTLE = 89010002, JADE = 82010301, VIP_ATTRIBUTE = 39;

const Shown allPools([] {
	the<RoleController>().setOpenFunctions({FunctionIDS::DrawGolden, FunctionIDS::DrawGolden2});
	DrawUI::showDlg();
});
const Shown list([] { DrawRewardUI::showDlg(RewardItems{{RewardType::eGoods, 1, JADE}}, false); });

DATA_REWARD_ITEM makePrize(int goods, int num = 1)
{
	return {RewardType::eGoods, num, goods};
}

class DrawTest : public Grown<GameTest> {
protected:
	void openWithVip(int vip = 8)
	{
		player().role.ga.vip = vip;
		// The line above changes just the server's role. This message tells the client, and the
		// short tick delivers it before the screen opens and decides what to show.
		player().push(HeroAttributesChanged{{{VIP_ATTRIBUTE, vip}}});
		tick(0.1);
		DrawUI::showDlg();
		ASSERT_TRUE(wait([] { return DrawUI::getBuiltInstance(); }));
		tick(0.5);
	}
	// Shows the draws that a pool's card offers.
	void openPool(const char *button)
	{
		tap(button);
		// The draw buttons slide in after the tap, so a test has to wait before it can hit them.
		tick(0.6);
	}
	bool waitForAnimationEnd(double seconds = 12)
	{
		// The button for another draw appears when the animation has ended, so it serves as the
		// sign of the end.
		return wait([this] { return findVisibleNode("btnAniNext"); }, seconds);
	}
	bool isTextVisible(const std::string &text) { return isTextVisible(*the<Theatre>().stage(), text); }
	// Whether the button is enabled, even if it is hidden.
	bool isButtonEnabled(const char *button)
	{
		// A button that doesn't exist counts as disabled, so a check for a disabled button also
		// passes without one.
		auto *item = the<Theatre>().stage()->find<MenuItem>(button);
		return item && item->isEnabled();
	}

private:
	static bool isTextVisible(const Node &parent, const std::string &text)
	{
		for(Node *child : parent.children()) {
			const auto *label = dynamic_cast<Label *>(child);
			// A hidden node hides its whole subtree, so the search doesn't go below it. A label
			// has to match the whole text, not just contain it.
			if(child->visible() && ((label && label->text() == text) || isTextVisible(*child, text)))
				return true;
		}
		return false;
	}
};
}

TEST_F(DrawTest, TheFirstDrawIsFree)
{
	const int coinsBefore = player().role.ga.coin, itemsBefore = player().data<Bag>().goods.size();
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::Draw), 5);
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::DrawGolden), 1);

	openWithVip();
	openPool("btnBreezeShow");
	EXPECT_TRUE(findVisibleNode("nodeBreezeFreeAfter"));

	tap("btnDrawBreezeOnce");
	tap("btnDrawBreezeOnce"); // a second tap draws nothing
	ASSERT_TRUE(waitForAnimationEnd());
	EXPECT_EQ(server().countReceived<DrawLottery>(), 1);
	EXPECT_EQ(player().role.ga.coin, coinsBefore);
	EXPECT_GT(player().data<Bag>().goods.size(), itemsBefore);
	EXPECT_EQ(readLabel("ttfOnceOrTen"), text("draw.draw_once_ag"));
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::Draw), 0) << "no free draw is available during the cooldown";

	tap("btnAniNext");
	tap("btnJump"); // ignored: a second quick tap lands on this button
	ASSERT_TRUE(waitForAnimationEnd());
	// The cooldown from the free draw is still running, so this draw costs 5000 coins.
	EXPECT_EQ(player().role.ga.coin, coinsBefore - 5000);

	tap("btnConfirm");
	EXPECT_FALSE(findVisibleNode("nodeRewardAnimation"));
	EXPECT_TRUE(isButtonEnabled("btnDrawBreezeOnce"));
	EXPECT_FALSE(findVisibleNode("nodeBreezeFreeAfter"));
	EXPECT_TRUE(findVisibleNode("nodeBreezeFree")) << "four free draws are left for the day";

	tick(600); // the cooldown is over, and the card updates by itself
	EXPECT_TRUE(findVisibleNode("nodeBreezeFreeAfter"));
}

TEST_F(DrawTest, PrizesDifferAfterAServerRestart)
{
	constexpr uint8_t TEN_DRAWS = 2;
	std::vector<std::vector<int>> prizeIds; // of each request
	// Each reply adds its own list of ids, in the order of the prizes.
	const auto subscription = the<GameSocket>().subscribeTo<LotteryDrawn>([&](const LotteryDrawn &reply) {
		auto &ids = prizeIds.emplace_back();
		for(auto &prize : reply.draw_result)
			ids.push_back(prize.goods_id);
	});
	the<GameSocket>().send(DrawLottery{TEN_DRAWS});
	tick(0.2);
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	tick(2);
	the<GameSocket>().send(DrawLottery{TEN_DRAWS});
	tick(0.2);
	ASSERT_EQ(prizeIds.size(), 2u);
	// A server that started its random numbers from the same state again would repeat the ten
	// prizes in the same order.
	EXPECT_NE(prizeIds[0], prizeIds[1]);
}

TEST_F(DrawTest, ChanceForASacredWeaponGrowsUntilThePlayerWinsIt)
{
	constexpr uint8_t TEN_GOLDEN_DRAWS = 4;
	std::set<int> prizeIds; // of the latest request
	const auto subscription = the<GameSocket>().subscribeTo<LotteryDrawn>([&](const LotteryDrawn &reply) {
		prizeIds.clear();
		for(auto &prize : reply.draw_result)
			prizeIds.insert(prize.goods_id);
	});
	// Refers to the server's live counters, so the values change as the draws are made.
	const auto &drawsSinceWon = player().data<Lottery>().drawsSinceWon;
	for(int purchase = 0; purchase < 40; purchase++) {
		// A copy, because the counters will have moved on by the time of the comparison. It isn't
		// const, since drawsBefore[id] adds a zero for a prize that has no counter yet.
		auto drawsBefore = drawsSinceWon;
		player().role.ga.gold = 1000;
		the<GameSocket>().send(DrawLottery{TEN_GOLDEN_DRAWS});
		tick(0.1);
		for(auto &[id, prize] : the<DrawCfg>().getGoldPrizes())
			if(prize.inc_drawtimes > 0 && !prizeIds.contains(id)) {
				EXPECT_EQ(drawsSinceWon.at(id), drawsBefore[id] + 10);
			}
	}
}

TEST_F(DrawTest, SecondTapOnAPoolDrawsNothing)
{
	openWithVip();
	for(const char *pool : {"btnBreezeShow", "btnGoldenShow"}) {
		const Node &button = *findVisibleNode(pool);
		// The position is taken before the first tap, while the card still rests. The second tap
		// then goes to the same place, whatever has moved there, and not to a button found by
		// name.
		const Vec2 buttonPosition = button.parent()->transformToWorld().apply(button.position());
		tap(buttonPosition);
		tick(0.2); // the draw buttons are sliding past this position
		tap(buttonPosition);
		tick(1);
	}
	EXPECT_EQ(server().countReceived<DrawLottery>(), 0);
}

// Two of ten prizes are sacred weapons. The animation stops at each and tells whether it is new or was converted.
TEST_F(DrawTest, AnimationStopsAtEachSacredWeapon)
{
	server().answer<DrawLottery>([](Player &, const DrawLottery &) {
		// The bell's weapon is new, while the pestle's was already owned and becomes 20 pieces of
		// goods 89020002, which is PESTLE + 10000. The two prizes are neighbours, so their
		// messages must not run together.
		LotteryDrawn reply{.active_info = {30901}, .already_active_info = {{30902, PESTLE + 10000, 20}}};
		reply.draw_result.assign(10, makePrize(JADE, 2));
		reply.draw_result[2] = makePrize(BELL);
		reply.draw_result[3] = makePrize(PESTLE);
		return reply;
	});
	// The second round taps all the time. That has to shorten the animation from under 16 to under
	// 6 seconds without skipping either message.
	for(const bool tapsMeanwhile : {false, true}) {
		openWithVip();
		openPool("btnGoldenShow");
		tap("btnGoldenTen");
		const std::string firstText = text("draw.have_get_shenbing", "龙吟钟"),
						  secondText = text("draw.have_get_shenbing_fenjie", "伏魔杵", 20, "伏魔杵");
		const auto startTime = the<WallClock>().now();
		const auto appears = [&](const std::string &expectedText) {
			// The condition runs again and again while waiting, so the tap inside it is repeated
			// until the text appears.
			return wait([&] {
				if(tapsMeanwhile)
					tap(Vec2{500, 300});
				return isTextVisible(expectedText);
			});
		};

		EXPECT_TRUE(appears(firstText));
		EXPECT_FALSE(findVisibleNode("btnAniNext"));
		EXPECT_FALSE(isTextVisible(secondText)) << "the second weapon is announced after the first";
		EXPECT_TRUE(appears(secondText));
		EXPECT_FALSE(isTextVisible(firstText));

		ASSERT_TRUE(waitForAnimationEnd());
		EXPECT_EQ(readLabel("ttfOnceOrTen"), text("draw.draw_ten_ag"));
		EXPECT_TRUE(findVisibleNode("btnGoInlay")) << "a button leads to the inlaying of the drawn jade";
		EXPECT_LT(the<WallClock>().now() - startTime, tapsMeanwhile ? 6 : 16);

		DrawUI::closeDlg();
		tick(0.5);
	}
}

TEST_F(DrawTest, EachNewSacredWeaponIsAnnounced)
{
	server().answer<DrawLottery>([](Player &, const DrawLottery &) {
		// The pestle's weapon is in both lists because the pestle is drawn twice. The first one,
		// at index 4, is new, and the second, at index 6, is converted.
		LotteryDrawn reply{.active_info = {30901, 30902}, .already_active_info = {{30902, PESTLE + 10000, 20}}};
		reply.draw_result.assign(10, makePrize(JADE, 2));
		reply.draw_result[1] = makePrize(BELL);
		reply.draw_result[4] = reply.draw_result[6] = makePrize(PESTLE);
		return reply;
	});
	openWithVip();
	openPool("btnGoldenShow");
	tap("btnGoldenTen");
	// The waits run one after another, so the messages also have to come in the order of the
	// prizes: bell, new pestle, converted pestle.
	for(const std::string &words : {text("draw.have_get_shenbing", "龙吟钟"), text("draw.have_get_shenbing", "伏魔杵"),
									text("draw.have_get_shenbing_fenjie", "伏魔杵", 20, "伏魔杵")})
		EXPECT_TRUE(wait([&] { return isTextVisible(words); })) << words;
}

// The event pages promise a lamp and fodder for each draw.
TEST_F(DrawTest, DrawsDuringEventsAlsoGiveALampAndFodder)
{
	the<ActivityCalendar>().allOpen = true;
	// Draws through the controller without a screen, since just the contents of the bag matter
	// here.
	the<DrawController>().draw(DrawKind::golden10);
	tick(0.2);
	const auto &bag = player().data<Bag>();
	// Ten draws give ten lamps in total, whichever of the three kinds each one is.
	EXPECT_EQ(bag.count(91410001) + bag.count(91410002) + bag.count(91410003), 10);
	EXPECT_GE(bag.count(88050001), 10);
}

TEST_F(DrawTest, SkippingTheAnimationShowsTheListAtOnce)
{
	openWithVip();
	tap("btnJump");
	openPool("btnGoldenShow");
	tap("btnGoldenTen");
	ASSERT_TRUE(wait([] { return DrawRewardUI::getBuiltInstance(); }));
	// The list opens on top of the draw screen, which has to stay for the next draw.
	EXPECT_TRUE(DrawUI::getBuiltInstance());
	EXPECT_EQ(findList("nodeReward").get_total_cell(), 10);

	DrawRewardUI::closeDlg();
	tick(0.5);
	EXPECT_TRUE(isButtonEnabled("btnGoldenTen"));

	// The skip chosen above is still in force. A single prize has its own view, and the list of
	// several prizes is hidden.
	tap("btnGoldenOnce");
	ASSERT_TRUE(wait([] { return DrawRewardUI::getBuiltInstance(); }));
	EXPECT_TRUE(findVisibleNode("nodeSingleReward"));
	EXPECT_FALSE(DrawRewardUI::getBuiltInstance()->node("nodeReward").visible());
}

TEST_F(DrawTest, RefusedDrawShowsTheReason)
{
	struct {
		uint8_t code;
		const char *reason; // text key, shown in an alert or a floating message
		bool isEnabledAtOnce; // whether the button can be tapped again
	} const cases[] = {{2, "recharge.go_recharge", true}, {7, "draw.draw_result_fail_7", false}};
	for(auto &testCase : cases) {
		// The handler refers to the current case and is replaced in the next round, before that
		// reference is used again.
		server().answer<DrawLottery>([&](Player &, const DrawLottery &) { return LotteryDrawn{testCase.code}; });
		openWithVip();
		openPool("btnGoldenShow");
		tap("btnGoldenOnce");
		tick(0.3);
		EXPECT_TRUE(isTextVisible(text(testCase.reason))) << testCase.reason;
		EXPECT_EQ(isButtonEnabled("btnGoldenOnce"), testCase.isEnabledAtOnce) << testCase.reason;

		hideAlert();
		DrawUI::closeDlg();
		// Gives a floating message time to disappear before the next case opens the screen.
		tick(3);
	}
}

// A refusal leaves the pressed draw button disabled. Here the player pressed "draw again" instead, so the draw button
// is enabled again.
TEST_F(DrawTest, DrawButtonIsEnabledAgainIfTheNextDrawIsRefused)
{
	openWithVip();
	openPool("btnGoldenShow");
	tap("btnGoldenOnce");
	ASSERT_TRUE(waitForAnimationEnd());
	// Set only now, because the first draw has to succeed for the button for another draw to
	// appear.
	server().answer<DrawLottery>([](Player &, const DrawLottery &) { return LotteryDrawn{3}; });
	tap("btnAniNext");
	EXPECT_FALSE(isButtonEnabled("btnGoldenOnce")) << "the button is disabled until the reply arrives";
	tick(0.3);
	EXPECT_TRUE(isButtonEnabled("btnGoldenOnce"));
}

// The music resumes however a draw ends.
TEST_F(DrawTest, TownMusicPausesDuringADraw)
{
	struct MusicObserver : AudioDevice {
		explicit MusicObserver(bool &paused) : paused(paused) {}
		void playMusic(const std::string &) override {}
		void setMusicPaused(bool isPaused) override { paused = isPaused; }
		bool playEffect(int, const std::string &, bool) override { return true; }
		void stopEffect(int) override {}
		void setVolumes(float, float) override {}
		// Refers to the test's local variable, so the test can still read the state after the
		// audio has taken ownership of the device.
		bool &paused;
	};
	bool paused = false;
	the<Audio>().setDevice(std::make_unique<MusicObserver>(paused));
	openWithVip();
	openPool("btnBreezeShow");
	tap("btnDrawBreezeOnce");
	ASSERT_TRUE(waitForAnimationEnd());
	EXPECT_TRUE(paused);

	// Without coins the next draw is refused after its button was pressed, so no animation follows
	// that could end the pause.
	player().role.ga.coin = 0;
	tap("btnAniNext");
	tick(0.3);
	EXPECT_FALSE(paused) << "the music resumes if the player can't pay for another draw";

	hideAlert();
	// Exactly the price of one draw.
	player().role.ga.coin = 5000;
	tap("btnDrawBreezeOnce");
	ASSERT_TRUE(waitForAnimationEnd());
	DrawUI::closeDlg();
	tick(0.5);
	EXPECT_FALSE(paused);

	for(const double seconds : {0.5, 0.6, 0.7}) { // moments while the curtain falls
		player().role.ga.coin = 5000;
		openWithVip();
		// Starts the draw directly, so that the seconds below count from the request and not from
		// the opening of a pool.
		the<DrawController>().draw(DrawKind::breeze);
		tick(seconds);
		DrawUI::closeDlg();
		tick(1);
		EXPECT_FALSE(paused) << seconds;
	}
	// The device refers to a local variable and must be gone before the test returns.
	the<Audio>().setDevice(nullptr);
}

TEST_F(DrawTest, DrawWithALostReplyIsNotPaidTwice)
{
	openWithVip();
	openPool("btnGoldenShow");
	// Puts the free draw far into the future, so that this draw has to be paid for.
	player().data<Lottery>().nextFreeGolden = 1e12;
	const int goldBefore = player().role.ga.gold;
	// Takes the price and cuts the connection without an answer. The client can't tell whether the
	// draw took place, and it must not send the request again after the reconnect.
	server().answer<DrawLottery>([](Player &player, const DrawLottery &) {
		pay(player, RewardType::eGold, 40);
		player.line->disconnect();
	});
	tap("btnGoldenOnce");
	tick(0.5);
	hideAlert();
	the<GameSocket>().connect();
	tick(3);
	EXPECT_EQ(player().role.ga.gold, goldBefore - 40);
	EXPECT_EQ(server().countReceived<DrawLottery>(), 1);
	EXPECT_FALSE(DrawUI::getBuiltInstance()) << "the draw screen is closed after the reconnect";
}

TEST_F(DrawTest, SecretDrawNeedsVipLevelEight)
{
	// The levels rise because the server's count runs on through the loop. At 6 the card is
	// hidden, at 7 it is shown but a tap sends nothing, and at 8 the tap sends one request. The
	// expected counts are 0, 0 and 1.
	for(const int vip : {6, 7, 8}) {
		openWithVip(vip);
		EXPECT_EQ(bool(findVisibleNode("nodeSecret")), vip >= 7) << vip;

		if(vip >= 7)
			tap("btnDrawSecret");
		tick(0.2);
		EXPECT_EQ(server().countReceived<DrawSecretLottery>(), vip >= 8) << vip;
		if(vip >= 8) {
			EXPECT_TRUE(waitForAnimationEnd());
		}

		DrawUI::closeDlg();
		tick(0.5);
	}
}

// The cards show the rewards of two events at once, and a free draw even while another pool's cooldown runs.
TEST_F(DrawTest, CardsShowFreeDrawsAndEventRewards)
{
	// The first pool has no free draw left and another one is free in 100 seconds. The discount of
	// 85 appears as 8.5 on the card.
	LotteryState state{.remain_free_draw_breeze_limit = 0,
					   .remain_free_draw_second_golden_time = 100,
					   .discount = 85,
					   .is_act10_active = 1,
					   .is_act30_active = 1};
	server().answer<RequestLotteryState>([&](Player &, const RequestLotteryState &) { return state; });
	// A ticket for ten draws is one item, so the two tickets show as 2.
	putIntoBag(player(), DRAW_BREEZE10_GOODS_ID, 2);
	openWithVip();
	EXPECT_TRUE(findVisibleNode("nodeBreezeNotFree"));
	EXPECT_TRUE(findVisibleNode("sprNotice")) << "a badge shows that the tickets suffice for ten draws";
	const auto *ticketCount = static_cast<Label *>(findVisibleNode("ttfBreezeDrawGoodsNum1"));
	ASSERT_TRUE(ticketCount);
	EXPECT_EQ(ticketCount->text(), "2");
	EXPECT_TRUE(isTextVisible("8.5折"));
	EXPECT_TRUE(findVisibleNode("ttfPoints1") && findVisibleNode("ttfFreeTimes1"));
	// Both labels are on the card at the same time, so they must not share a height.
	EXPECT_NE(findVisibleNode("ttfPoints1")->position().y, findVisibleNode("ttfFreeTimes1")->position().y);

	tick(2);
	EXPECT_TRUE(isTextVisible(text("draw.free_now")));
	// The time left has fallen since the reply, so it is read from the controller. With 98 seconds
	// left, the text gets 0 hours, 1 minute and 38 seconds.
	const int secondsLeft = std::round(the<DrawController>().getTimeToFreeDraw(DrawKind::second).seconds());
	EXPECT_TRUE(isTextVisible(text("draw.time_remain", 0, secondsLeft / 60, secondsLeft % 60)));
}

TEST_F(DrawTest, OpenScreenShowsNewFreeDrawsAtMidnight)
{
	// A day lasts ten minutes, as long as the cooldown of a pool.
	the<Days>().setDayLength(10);
	the<DrawController>().draw(DrawKind::breeze);
	openWithVip();
	// One of the five free draws was used before the screen opened.
	EXPECT_EQ(the<DrawController>().getDrawInfo().remain_free_draw_breeze_limit, 4);
	// Jumps just past midnight while the screen stays open. The extra tenth of a second keeps the
	// clock from stopping right on the boundary.
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_TRUE(isTextVisible(text("draw.limit_remain", 5)));
}
