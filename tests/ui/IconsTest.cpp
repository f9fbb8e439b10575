/*
 * Checks frame, glow, level and amount on the icons of goods, equipment and currencies. The goods
 * come from a small table that `loadGoodsOfColor` writes anew for each colour, while the pictures
 * come from the game's files. A test therefore calls that function before it creates icons of
 * these goods.
 */
#include "ui/Icons.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/ResCfg.h"
#include "ui/UiFiles.h"
#include "ui/WidgetTest.h"

namespace {
constexpr int COAT = 81310101, JADE = 82010101, SHARDS = 80310101;

class IconsTest : public WidgetTest {
protected:
	IconsTest()
	{
		useGameFiles();
		the<ResCfg>().load();
	}
	// Loads a table that has only the three goods above, all of this colour.
	void loadGoodsOfColor(int color)
	{
		// The table has to be loaded while the test's own files are in use. Only then does the
		// last call go back to the game's files, which the constructor had selected.
		const TestFiles files;
		std::string rows;
		// The type is the id without its last six digits, such as 81 for 81310101.
		for(int id : {COAT, JADE, SHARDS})
			rows += fillPlaceholders("[%d]\ntype=%d\ncolor=%d\nlevel=20\n", {id, id / 1000000, color});
		files.write("ini/base_goods.ini", rows);
		the<GoodsCfg>().load();
		useGameFiles();
	}
	static bool hasGlow(const Icon &icon)
	{
		const auto kids = icon.children();
		return std::any_of(kids.begin(), kids.end(), [](Node *kid) { return dynamic_cast<SceneEffect *>(kid); });
	}
	static bool showsFrame(const Sprite *sprite, const char *frame)
	{
		// Without the check in the middle, a sprite that has no frame would match a name for which
		// `find` gives null.
		return sprite && sprite->frame() && sprite->frame() == the<Frames>().find(frame);
	}
};
}

TEST_F(IconsTest, QualityDeterminesFrameAndGlow)
{
	// Colours 2 to 4 glow. Numbers outside 0 to 4 look like 0, white and without a glow.
	struct {
		int color;
		const char *frame;
		bool glows;
	} const cases[] = {{0, "white.png", false}, {1, "green.png", false}, {2, "blue.png", true},
					   {3, "purple.png", true}, {4, "orange.png", true}, {5, "white.png", false},
					   {6, "white.png", false}, {-1, "white.png", false}};
	for(auto &expected : cases) {
		loadGoodsOfColor(expected.color);
		const auto icon = createGoodIcon(COAT);
		EXPECT_TRUE(showsFrame(icon->tipsMarker, expected.frame)) << expected.color;
		EXPECT_EQ(hasGlow(*icon), expected.glows) << expected.color;
	}

	loadGoodsOfColor(3);
	EXPECT_FALSE(hasGlow(*createGoodIcon(COAT, {.glow = false})));
	// The jade has the same colour as the coat, so the glow also depends on the kind of goods.
	EXPECT_FALSE(hasGlow(*createGoodIcon(JADE)));
	EXPECT_FALSE(createGoodIcon(COAT, {.frame = GoodIconType::eRound})->tipsMarker);
	EXPECT_EQ(createGoodIcon(SHARDS)->labelLv->text(), "Lv20");
	EXPECT_TRUE(showsFrame(createGoodIcon(7)->tipsMarker, "white.png")); // unknown goods
	EXPECT_TRUE(showsFrame(createEmptyIcon()->tipsMarker, "common_yuanxingtubiaokuang.png"));
	EXPECT_TRUE(showsFrame(createCurrencyIcon(99)->tipsMarker, "common_tubiaokuang.png"));
}

TEST_F(IconsTest, LevelsAndAmountsOnIconsAreAbbreviated)
{
	loadGoodsOfColor(1);
	const auto levelText = [](std::optional<int> strengthenLevel) -> std::string {
		const auto icon = createEquipIcon(COAT, strengthenLevel);
		for(Node *child : icon->children())
			if(const auto *label = dynamic_cast<Label *>(child))
				return label->visible() ? label->text() : "hidden";
		return "none";
	};
	EXPECT_EQ(levelText(12), "+12");
	EXPECT_EQ(levelText(0), "hidden");
	// Level 0 has a label that is hidden, whereas without a level there is no label.
	EXPECT_EQ(levelText({}), "none");

	EXPECT_EQ(translateRewardItemToSprite({RewardType::eCoin, 1250000})->labelNum->text(), "125万");
	EXPECT_FALSE(translateRewardItemToSprite({RewardType::eCoin, 5}, {.count = false})->labelNum);
	EXPECT_EQ(getCurrencySpriteFrameName(91330002), "common_1_xuantieshi.png");
	EXPECT_EQ(getCurrencySpriteFrameName(RewardType::ePs), "commonnew_tongqian.png");
}

TEST_F(IconsTest, LongRowOfRewardsHasSmallerGaps)
{
	const RewardItem coins{RewardType::eCoin, 5};
	const auto iconDistance = [&](const RewardItems &items, RewardLook look) {
		const auto icons = showGoodTips(items, stage(), look);
		return icons[1]->position().x - icons[0]->position().x;
	};
	EXPECT_EQ(iconDistance({coins, coins, coins}, {}), 90);
	EXPECT_EQ(iconDistance({coins, coins, coins, coins}, {}), 80);
	// A gap of 5 gives the distance 85, so an icon takes 80. Three icons therefore have gaps of
	// 10, and four have none.
	EXPECT_EQ(iconDistance({coins, coins, coins, coins}, {.gap = 5}), 85);
}
