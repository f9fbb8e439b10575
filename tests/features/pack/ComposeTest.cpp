#include "GameTest.h"
#include "Shown.h"
#include "features/pack/BagGoods.h"
#include "features/pack/ComposeUI.h"
#include "features/pack/GetSpecialShowUI.h"
#include "features/pack/PackController.h"
#include "features/pack/SpiritProgress.h"
#include "gameserver/Bag.h"

namespace {
const std::map<int, SpiritArrival> SEVERAL{{WEAPON_SPIRIT, {WEAPON_SPIRIT, 2, SpiritArrival::SACRED}},
										   {GENERAL_SPIRIT, {GENERAL_SPIRIT, 3, SpiritArrival::GENERAL}}};
const Shown compose([] { ComposeUI::showForMaterial(JADE); });
const Shown spirits([] { the<Screens>().show("GetMultiSpecialShowUI", {.record = SEVERAL}); });

class ComposePictureTest : public GamePictureTest {
protected:
	ComposePictureTest() { enterGame(); }
	void addToBag(int goodsId, int num)
	{
		putIntoBag(*server().findPlayerByName("灯影"), goodsId, num);
		tick(0.2);
	}
};
}

TEST_F(ComposePictureTest, ComposesOneOrAll)
{
	addToBag(JADE, 7);
	ComposeUI::showForMaterial(JADE);
	tick(0.5);
	savePicture("compose");
	EXPECT_EQ(readLabel("ttfMaterialNum"), "7/3");
	EXPECT_EQ(readLabel("ttfTargetNum"), "2");
	EXPECT_EQ(readLabel("ttfOneKeyCost"), "400");

	tap("btnCompose");
	tick(0.3);
	EXPECT_EQ(readLabel("ttfMaterialNum"), "4/3");

	tap("btnCompose");
	tick(0.3);
	tap("btnCompose"); // refused
	tick(0.3);
	EXPECT_EQ(readLabel("ttfMaterialNum"), "1/3");
	EXPECT_EQ(readLabel("ttfOneKeyCost"), "0");
	EXPECT_TRUE(ComposeUI::getBuiltInstance());

	addToBag(JADE, 2);
	tap("btnOneKeyCompose");
	tick(1);
	EXPECT_FALSE(ComposeUI::getInstance());
}

TEST_F(ComposePictureTest, SpiritScreensShowProgress)
{
	addToBag(GENERAL_SPIRIT, 4);
	const SpiritArrival arrival{GENERAL_SPIRIT, 4, SpiritArrival::GENERAL};
	const auto progress = getSpiritProgress(arrival);
	EXPECT_EQ(progress->have, 4);
	EXPECT_EQ(progress->need, 10);
	EXPECT_FALSE(progress->isEnough);

	the<Screens>().show("GetSpecialShowUI", {.record = arrival});
	tick(1);
	savePicture("spirit_general");
	EXPECT_EQ(readLabel("ttfPer"), "4/10");
	// For a general, dark stars show this instead of a text.
	EXPECT_FALSE(GetSpecialShowUI::getBuiltInstance()->node("ttfUnActive").visible());

	GetSpecialShowUI::closeDlg();
	tick(0.5);
	the<Screens>().show("GetSpecialShowUI", {.record = SEVERAL.at(WEAPON_SPIRIT)});
	tick(1);
	savePicture("spirit_weapon");

	GetSpecialShowUI::closeDlg();
	the<Screens>().show("GetMultiSpecialShowUI", {.record = SEVERAL});
	tick(1);
	savePicture("spirits");
}
