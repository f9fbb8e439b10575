#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/draw/DrawUI.h"
#include "gameserver/Activities.h"
#include "gameserver/Lottery.h"

namespace {
class DrawPictureTest : public Grown<WindowPictureTest> {
protected:
	DrawPictureTest() : Grown(30)
	{
		constexpr int VIP = 39;
		player().role.ga.vip = 8;
		player().push(HeroAttributesChanged{{{VIP, 8}}});
	}
	// Takes `count` pictures, each `interval` seconds after the one before.
	void takePictures(const std::string &name, int count, double interval)
	{
		for(int i = 0; i < count; i++) {
			tick(interval);
			savePictureWithWidth(name + std::to_string(i));
		}
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, DrawPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(DrawPictureTest, DrawAnimationsAndPrizeList)
{
	player().data<Lottery>().nextFreeGolden = the<WallClock>().now() + 8076;
	player().data<Lottery>().points = 120;
	the<ActivityCalendar>().allOpen = true;
	DrawUI::showDlg();
	ASSERT_TRUE(wait([] { return DrawUI::getBuiltInstance(); }));
	tick(1);
	tap("btnGoldenShow");
	tick(1);
	savePictureWithWidth("draw");

	server().answer<DrawLottery>([](Player &, const DrawLottery &request) {
		LotteryDrawn reply{.active_info = {30901}};
		for(int goods :
			{87020002, 91270001, 89010001, 89020002, 81310303, 82110201, 87010002, 91270001, 87020002, 87010003})
			if(request.type == 4 || goods == 81310303)
				reply.draw_result.push_back({RewardType::eGoods, goods > 87000000 && goods != 89010001 ? 3 : 1, goods});
		return reply;
	});
	tap("btnGoldenTen");
	takePictures("draw_ten_", 24, 0.4);
	tap("btnConfirm");
	tap("btnGoldenOnce");
	takePictures("draw_one_", 10, 0.4);
	tap("btnConfirm");
	tap("btnDrawSecret");
	takePictures("draw_secret_", 8, 0.5);
	tap("btnConfirm");
	tap("btnJump");
	tap("btnGoldenTen");
	tick(1);
	savePictureWithWidth("draw_list");
}
