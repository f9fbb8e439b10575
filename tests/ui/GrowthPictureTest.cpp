/*
 * Draws the shared widgets in two columns, one for each ground, and saves them as the picture
 * "growth". The test body expects nothing of the picture itself. Only the loading of the sprite
 * sheets is checked, in the constructor.
 */
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/OffscreenTest.h"
#include "features/role/RoleController.h"
#include "ui/widgets/Growth.h"

namespace {
class GrowthPictureTest : public OffscreenTest {
protected:
	GrowthPictureTest()
	{
		// GoogleTest's fatal assertions can't be used in a constructor, so a missing sheet is
		// reported and the loop goes on.
		for(const char *sheet : {"ui/common", "ui/commonnew", "ui/common_num"})
			EXPECT_TRUE(the<Frames>().addSheet(sheet)) << sheet;
		the<MultiLang>().load();
		the<GoodsCfg>().load();
	}
};
}

TEST_F(GrowthPictureTest, SharedWidgetsOnPaperAndOnInk)
{
	constexpr int BOOK = 87010001;
	the<RoleController>().getRoleInfo().coin = 5000;
	addNode<Panel>({270, 320}, "common_window.png", Size{500, 600});
	addNode<Panel>({770, 320}, "common_plate_full.png", Size{370, 600});
	float x = 80;
	for(const Ground ground : {Ground::paper, Ground::ink}) {
		showStars(addNode<Node>({x + 70, 540}), 3);
		showCombatPower(addNode<Node>({x + 300, 540}), 964);
		showPrice(addNode<Node>({x, 480}), RewardType::eCoin, 2020, ground);
		showPrice(addNode<Node>({x + 200, 480}), RewardType::eGold, 20, ground);
		// 38 owned books are enough for 30 and too few for 60, so both states of a material are
		// drawn.
		showMaterial(addNode<Node>({x, 410}), BOOK, 30, {.ground = ground, .ownedCount = 38});
		showMaterial(addNode<Node>({x, 340}), BOOK, 60, {.ground = ground, .ownedCount = 38});
		showAttributeChanges(addNode<Node>({x, 290}),
							 compareAttributes({{BattleAttribute::hp, 270}, {BattleAttribute::total_attack, 24}},
											   {{BattleAttribute::hp, 290}, {BattleAttribute::crit, 5}}),
							 {.ground = ground});
		auto &button = addNode<Sprite>({x + 160, 110}, "common_btn_red.png");
		setNoticeVisible(button, true);
		x += 520;
	}
	drawStage();
	savePicture("growth");
}
