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
		tick(0.6);
	}
	bool waitForAnimationEnd(double seconds = 12)
	{
		return wait([this] { return findVisibleNode("btnAniNext"); }, seconds);
	}
	bool isTextVisible(const std::string &text) { return isTextVisible(*the<Theatre>().stage(), text); }
	bool isButtonEnabled(const char *button) // enabled, even if hidden
	{
		auto *item = the<Theatre>().stage()->find<MenuItem>(button);
		return item && item->isEnabled();
	}

private:
	static bool isTextVisible(const Node &parent, const std::string &text)
	{
		for(Node *child : parent.children()) {
			const auto *label = dynamic_cast<Label *>(child);
			if(child->visible() && ((label && label->text() == text) || isTextVisible(*child, text)))
				return true;
		}
		return false;
	}
};
}

TEST_F(DrawTest, TheFirstDrawIsFree)
{
	const int coins = player().role.ga.coin, bag = player().data<Bag>().goods.size();
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::Draw), 5);
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::DrawGolden), 1);

	openWithVip();
	openPool("btnBreezeShow");
	EXPECT_TRUE(findVisibleNode("nodeBreezeFreeAfter"));

	tap("btnDrawBreezeOnce");
	tap("btnDrawBreezeOnce"); // a second tap draws nothing
	ASSERT_TRUE(waitForAnimationEnd());
	EXPECT_EQ(server().countReceived<DrawLottery>(), 1);
	EXPECT_EQ(player().role.ga.coin, coins);
	EXPECT_GT(player().data<Bag>().goods.size(), bag);
	EXPECT_EQ(readLabel("ttfOnceOrTen"), text("draw.draw_once_ag"));
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::Draw), 0) << "no free draw is available during the cooldown";

	tap("btnAniNext");
	tap("btnJump"); // ignored: a second quick tap lands on this button
	ASSERT_TRUE(waitForAnimationEnd());
	EXPECT_EQ(player().role.ga.coin, coins - 5000);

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
	constexpr uint8_t TEN = 2;
	std::vector<std::vector<int>> drawn; // ids of the prizes, for each draw
	const auto subscription = the<GameSocket>().subscribeTo<LotteryDrawn>([&](const LotteryDrawn &told) {
		auto &goods = drawn.emplace_back();
		for(auto &it : told.draw_result)
			goods.push_back(it.goods_id);
	});
	the<GameSocket>().send(DrawLottery{TEN});
	tick(0.2);
	player().line->disconnect();
	const auto next = restartServer(server());
	the<GameSocket>().connect();
	tick(2);
	the<GameSocket>().send(DrawLottery{TEN});
	tick(0.2);
	ASSERT_EQ(drawn.size(), 2u);
	EXPECT_NE(drawn[0], drawn[1]);
}

TEST_F(DrawTest, SecondTapOnAPoolDrawsNothing)
{
	openWithVip();
	for(const char *pool : {"btnBreezeShow", "btnGoldenShow"}) {
		const Node &button = *findVisibleNode(pool);
		const Vec2 there = button.parent()->transformToWorld().apply(button.position());
		tap(there);
		tick(0.2); // the draw buttons are sliding past this position
		tap(there);
		tick(1);
	}
	EXPECT_EQ(server().countReceived<DrawLottery>(), 0);
}

// Two of ten prizes are sacred weapons. The animation stops at each and tells whether it is new or was converted.
TEST_F(DrawTest, AnimationStopsAtEachSacredWeapon)
{
	server().answer<DrawLottery>([](Player &, const DrawLottery &) {
		LotteryDrawn reply{.active_info = {30901}, .already_active_info = {{30902, PESTLE + 10000, 20}}};
		for(int i = 0; i < 10; i++)
			reply.draw_result.push_back(i == 2 ? makePrize(BELL) : i == 3 ? makePrize(PESTLE) : makePrize(JADE, 2));
		return reply;
	});
	for(const bool hurries : {false, true}) {
		openWithVip();
		openPool("btnGoldenShow");
		tap("btnGoldenTen");
		const std::string first = text("draw.have_get_shenbing", "龙吟钟"),
						  second = text("draw.have_get_shenbing_fenjie", "伏魔杵", 20, "伏魔杵");
		const auto now = the<WallClock>().now();
		const auto comes = [&](const std::string &words) {
			return wait([&] {
				if(hurries)
					tap(Vec2{500, 300});
				return isTextVisible(words);
			});
		};

		EXPECT_TRUE(comes(first));
		EXPECT_FALSE(findVisibleNode("btnAniNext"));
		EXPECT_FALSE(isTextVisible(second)) << "the second weapon is announced after the first";
		EXPECT_TRUE(comes(second));
		EXPECT_FALSE(isTextVisible(first));

		ASSERT_TRUE(waitForAnimationEnd());
		EXPECT_EQ(readLabel("ttfOnceOrTen"), text("draw.draw_ten_ag"));
		EXPECT_TRUE(findVisibleNode("btnGoInlay")) << "a button leads to the inlaying of the drawn jade";
		EXPECT_LT(the<WallClock>().now() - now, hurries ? 6 : 16);

		DrawUI::closeDlg();
		tick(0.5);
	}
}

TEST_F(DrawTest, EachNewSacredWeaponIsAnnounced)
{
	server().answer<DrawLottery>([](Player &, const DrawLottery &) {
		LotteryDrawn reply{.active_info = {30901, 30902}, .already_active_info = {{30902, PESTLE + 10000, 20}}};
		for(int i = 0; i < 10; i++)
			reply.draw_result.push_back(i == 1			   ? makePrize(BELL)
										: i == 4 || i == 6 ? makePrize(PESTLE)
														   : makePrize(JADE, 2));
		return reply;
	});
	openWithVip();
	openPool("btnGoldenShow");
	tap("btnGoldenTen");
	for(const std::string &words : {text("draw.have_get_shenbing", "龙吟钟"), text("draw.have_get_shenbing", "伏魔杵"),
									text("draw.have_get_shenbing_fenjie", "伏魔杵", 20, "伏魔杵")})
		EXPECT_TRUE(wait([&] { return isTextVisible(words); })) << words;
}

// The event pages promise a lamp and fodder for each draw.
TEST_F(DrawTest, DrawsDuringEventsAlsoGiveALampAndFodder)
{
	the<ActivityCalendar>().allOpen = true;
	the<DrawController>().draw(DrawKind::golden10);
	tick(0.2);
	const auto &bag = player().data<Bag>();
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
	EXPECT_TRUE(DrawUI::getBuiltInstance());
	EXPECT_EQ(findList("nodeReward").get_total_cell(), 10);

	DrawRewardUI::closeDlg();
	tick(0.5);
	EXPECT_TRUE(isButtonEnabled("btnGoldenTen"));

	tap("btnGoldenOnce");
	ASSERT_TRUE(wait([] { return DrawRewardUI::getBuiltInstance(); }));
	EXPECT_TRUE(findVisibleNode("nodeSingleReward"));
	EXPECT_FALSE(DrawRewardUI::getBuiltInstance()->node("nodeReward").visible());
}

TEST_F(DrawTest, RefusedDrawShowsTheReason)
{
	struct {
		uint8_t code;
		const char *says; // text key, shown in an alert or a floating message
		bool again; // whether the button is enabled again at once
	} const cases[] = {{2, "recharge.go_recharge", true}, {7, "draw.draw_result_fail_7", false}};
	for(auto &testCase : cases) {
		server().answer<DrawLottery>([&](Player &, const DrawLottery &) { return LotteryDrawn{testCase.code}; });
		openWithVip();
		openPool("btnGoldenShow");
		tap("btnGoldenOnce");
		tick(0.3);
		EXPECT_TRUE(isTextVisible(text(testCase.says))) << testCase.says;
		EXPECT_EQ(isButtonEnabled("btnGoldenOnce"), testCase.again) << testCase.says;

		hideAlert();
		DrawUI::closeDlg();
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
	server().answer<DrawLottery>([](Player &, const DrawLottery &) { return LotteryDrawn{3}; });
	tap("btnAniNext");
	EXPECT_FALSE(isButtonEnabled("btnGoldenOnce")) << "the button is disabled until the reply arrives";
	tick(0.3);
	EXPECT_TRUE(isButtonEnabled("btnGoldenOnce"));
}

// The music resumes however a draw ends.
TEST_F(DrawTest, TownMusicPausesDuringADraw)
{
	struct Ear : AudioDevice {
		explicit Ear(bool &paused) : paused(paused) {}
		void playMusic(const std::string &) override {}
		void setMusicPaused(bool to) override { paused = to; }
		bool playEffect(int, const std::string &, bool) override { return true; }
		void stopEffect(int) override {}
		void setVolumes(float, float) override {}
		bool &paused;
	};
	bool paused = false;
	the<Audio>().setDevice(std::make_unique<Ear>(paused));
	openWithVip();
	openPool("btnBreezeShow");
	tap("btnDrawBreezeOnce");
	ASSERT_TRUE(waitForAnimationEnd());
	EXPECT_TRUE(paused);

	player().role.ga.coin = 0;
	tap("btnAniNext");
	tick(0.3);
	EXPECT_FALSE(paused) << "the music resumes if the player can't pay for another draw";

	hideAlert();
	player().role.ga.coin = 5000;
	tap("btnDrawBreezeOnce");
	ASSERT_TRUE(waitForAnimationEnd());
	DrawUI::closeDlg();
	tick(0.5);
	EXPECT_FALSE(paused);

	for(const double falls : {0.5, 0.6, 0.7}) { // moments while the curtain falls
		openWithVip();
		the<DrawController>().draw(DrawKind::breeze);
		tick(falls);
		DrawUI::closeDlg();
		tick(1);
		EXPECT_FALSE(paused) << falls;
	}
	the<Audio>().setDevice(nullptr);
}

TEST_F(DrawTest, DrawWithALostReplyIsNotPaidTwice)
{
	openWithVip();
	openPool("btnGoldenShow");
	player().data<Lottery>().nextFreeGolden = 1e12;
	const int gold = player().role.ga.gold;
	server().answer<DrawLottery>([](Player &player, const DrawLottery &) {
		pay(player, RewardType::eGold, 40);
		player.line->disconnect();
	});
	tap("btnGoldenOnce");
	tick(0.5);
	hideAlert();
	the<GameSocket>().connect();
	tick(3);
	EXPECT_EQ(player().role.ga.gold, gold - 40);
	EXPECT_EQ(server().countReceived<DrawLottery>(), 1);
	EXPECT_FALSE(DrawUI::getBuiltInstance()) << "the draw screen is closed after the reconnect";
}

TEST_F(DrawTest, SecretDrawNeedsVipLevelEight)
{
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
	LotteryState info{.remain_free_draw_breeze_limit = 0,
					  .remain_free_draw_second_golden_time = 100,
					  .discount = 85,
					  .is_act10_active = 1,
					  .is_act30_active = 1};
	server().answer<RequestLotteryState>([&](Player &, const RequestLotteryState &) { return info; });
	putIntoBag(player(), DRAW_BREEZE10_GOODS_ID, 2);
	openWithVip();
	EXPECT_TRUE(findVisibleNode("nodeBreezeNotFree"));
	EXPECT_TRUE(findVisibleNode("sprNotice")) << "a badge shows that the tickets suffice for ten draws";
	EXPECT_EQ(findVisibleNode("ttfBreezeDrawGoodsNum1")
				  ? static_cast<Label *>(findVisibleNode("ttfBreezeDrawGoodsNum1"))->text()
				  : "",
			  "2");
	EXPECT_TRUE(isTextVisible("8.5折"));
	EXPECT_TRUE(findVisibleNode("ttfPoints1") && findVisibleNode("ttfFreeTimes1"));
	EXPECT_NE(findVisibleNode("ttfPoints1")->position().y, findVisibleNode("ttfFreeTimes1")->position().y);

	tick(2);
	EXPECT_TRUE(isTextVisible(text("draw.free_now")));
	const int left = std::round(the<DrawController>().getTimeToFreeDraw(DrawKind::second).seconds());
	EXPECT_TRUE(isTextVisible(text("draw.time_remain", 0, left / 60, left % 60)));
}

TEST_F(DrawTest, OpenScreenShowsNewFreeDrawsAtMidnight)
{
	// A day lasts ten minutes, as long as the cooldown of a pool.
	the<Days>().setDayLength(10);
	the<DrawController>().draw(DrawKind::breeze);
	openWithVip();
	EXPECT_EQ(the<DrawController>().getDrawInfo().remain_free_draw_breeze_limit, 4);
	the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
	tick(0.5);
	EXPECT_TRUE(isTextVisible(text("draw.limit_remain", 5)));
}
