/*
 * Takes pictures of draws at two window sizes, as single shots or as series while an animation
 * plays. The constructor fixes points, VIP level and cooldown and slides the golden pool's draw
 * buttons into view. A test then sets the server's answer, taps a draw button and checks that the
 * prize names are on the stage when the animation is over.
 */
#include "ScreenState.h"
#include "TextsIn.h"
#include "WindowPictureTest.h"
#include "core/MultiLang.h"
#include "features/GrownTest.h"
#include "features/draw/DrawRewardUI.h"
#include "features/draw/DrawUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Activities.h"
#include "gameserver/Lottery.h"
#include "ui/RewardText.h"

namespace {
// Shows the draws of the golden pool. The server answers each draw with prizes that the test chooses.
class DrawPictureTest : public Grown<WindowPictureTest> {
protected:
	static constexpr int POINTS = 120;

	DrawPictureTest()
	{
		constexpr int VIP_FOR_ALL_POOLS = 8, SECONDS_UNTIL_FREE_DRAW = 8076;
		// The server and the client keep separate copies of the VIP level, and both are set before
		// the screen opens.
		player().role.ga.vip = the<RoleController>().getRoleInfo().vip = VIP_FOR_ALL_POOLS;
		// A free draw lies 2 hours, 14 minutes and 36 seconds ahead, so the golden draw isn't free
		// in the pictures.
		player().data<Lottery>().nextFreeGolden = the<WallClock>().now() + SECONDS_UNTIL_FREE_DRAW;
		player().data<Lottery>().points = POINTS;
		the<ActivityCalendar>().allOpen = true;

		DrawUI::showDlg();
		// ASSERT macros return from the function, which a constructor doesn't allow, so EXPECT is
		// used here.
		EXPECT_TRUE(wait(hasOpened<DrawUI>));
		const Node &slidingPart = *findVisibleNode("nodeClipGolden")->find("nodeFaces");
		tap("btnGoldenShow");
		// A tap or a picture during the slide would catch the buttons halfway.
		EXPECT_TRUE(wait([&] { return !slidingPart.hasActions(); }));
	}

	static constexpr int ARMOUR = 81310303, JADE_STONE = 82140301;

	static LotteryDrawn makeTenPrizes()
	{
		constexpr int BOOK = 87020002, SAND = 91270001, PIERCING_JADE = 82110201;
		constexpr int FIRST_SPIRIT = 87010002, SECOND_SPIRIT = 87010003; // of generals
		constexpr int BELL = 89010001, BELL_WEAPON = 30901, PESTLE_SPIRIT = 89020002;
		// The sacred weapon has an id of its own, apart from the goods id of the bell among the
		// prizes. Listing it here marks the bell as newly won.
		LotteryDrawn reply{.active_info = {BELL_WEAPON}};
		for(auto [goodsId, num] : {std::pair{BOOK, 3},
								   {SAND, 3},
								   {BELL, 1},
								   {PESTLE_SPIRIT, 3},
								   {ARMOUR, 1},
								   {PIERCING_JADE, 1},
								   {FIRST_SPIRIT, 3},
								   {SAND, 3},
								   {BOOK, 3},
								   {SECOND_SPIRIT, 3}})
			reply.draw_result.push_back({RewardType::eGoods, num, goodsId});
		return reply;
	}

	void setNextPrizes(const LotteryDrawn &reply)
	{
		// The handler runs later, when the argument may be gone, so it keeps a copy of the reply.
		server().answer<DrawLottery>([reply](Player &, const DrawLottery &) { return reply; });
	}

	// Saves a series of pictures while an animation plays.
	void saveSeries(const std::string &name, int count, double interval)
	{
		for(int i = 0; i < count; i++) {
			tick(interval);
			savePictureWithWidth(name + std::to_string(i));
		}
	}

	static bool isShown(const std::string &text) { return isTextVisible(*the<Theatre>().stage(), text); }
};
INSTANTIATE_TEST_SUITE_P(Windows, DrawPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(DrawPictureTest, GoldenPoolShowsPointsAndPrices)
{
	savePictureWithWidth("draw");
	EXPECT_TRUE(isShown(text("draw.cur_points", POINTS)));
	EXPECT_TRUE(findVisibleNode("btnGoldenOnce") && findVisibleNode("btnGoldenTen"));
}

TEST_P(DrawPictureTest, TenPrizesRiseFromTheChest)
{
	setNextPrizes(makeTenPrizes());
	tap("btnGoldenTen");
	// Covers 9.6 seconds, from the tap to the end of the animation.
	saveSeries("draw_ten_", 24, 0.4);
	// The loop binds to a member of the returned object, which keeps the whole object alive until
	// the loop ends.
	for(auto &prize : makeTenPrizes().draw_result)
		EXPECT_TRUE(isShown(getGoodName(prize.goods_id))) << prize.goods_id;
	EXPECT_TRUE(findVisibleNode("btnConfirm")) << "the animation is over";
}

TEST_P(DrawPictureTest, SinglePrizeRisesFromTheChest)
{
	setNextPrizes({.draw_result = {{RewardType::eGoods, 1, ARMOUR}}});
	tap("btnGoldenOnce");
	saveSeries("draw_one_", 10, 0.4);
	EXPECT_TRUE(isShown(getGoodName(ARMOUR)));
	EXPECT_TRUE(findVisibleNode("btnConfirm")) << "the animation is over";
}

TEST_P(DrawPictureTest, SecretPrizeAppearsWithoutAChest)
{
	server().answer<DrawSecretLottery>([](Player &, const DrawSecretLottery &) {
		return SecretLotteryDrawn{.drew_goods = {{RewardType::eGoods, 1, JADE_STONE}}};
	});
	tap("btnDrawSecret");
	saveSeries("draw_secret_", 8, 0.5);
	EXPECT_TRUE(isShown(getGoodName(JADE_STONE)));
	EXPECT_TRUE(findVisibleNode("btnGoInlay")) << "a button leads to the inlaying of the jade";
}

TEST_P(DrawPictureTest, PrizeListReplacesASkippedAnimation)
{
	setNextPrizes(makeTenPrizes());
	tap("btnJump");
	tap("btnGoldenTen");
	ASSERT_TRUE(wait(hasOpened<DrawRewardUI>));
	savePictureWithWidth("draw_list");
	// The book and the sand occur twice each, and equal prizes aren't merged, so ten cells remain.
	EXPECT_EQ(findList("nodeReward").get_total_cell(), 10);
	EXPECT_TRUE(isShown(text("draw.have_get_shenbing", "龙吟钟"))) << "a message tells that the sacred weapon is new";
}
