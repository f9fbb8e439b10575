/*
 * Drives the compose dialog and the screens that announce arrived spirits through a running client
 * and server, checking their labels and saving pictures. The fixture enters the game first. Goods
 * are put into the bag on the server, and a short tick gives them time to reach the client before
 * a screen is read. One map of arrivals feeds both a Shown entry and two of the tests, so a change
 * to it affects them all.
 */
#include "GameTest.h"
#include "Shown.h"
#include "config/tables/SacredWeaponCfg.h"
#include "features/general/GeneralController.h"
#include "features/pack/BagGoods.h"
#include "features/pack/ComposeUI.h"
#include "features/pack/GetSpecialShowUI.h"
#include "features/pack/PackController.h"
#include "features/pack/SpiritProgress.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "gameserver/Bag.h"
#include "gameserver/Generals.h"
#include "gameserver/SacredWeapons.h"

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
	// Three stones make one: 7 stones give 7 / 3 = 2 results with one left over. Composing both
	// costs 400, so 200 each.
	EXPECT_EQ(readLabel("ttfMaterialNum"), "7/3");
	EXPECT_EQ(readLabel("ttfTargetNum"), "2");
	EXPECT_EQ(readLabel("ttfOneKeyCost"), "400");

	tap("btnCompose");
	tick(0.3);
	EXPECT_EQ(readLabel("ttfMaterialNum"), "4/3");

	tap("btnCompose");
	tick(0.3);
	// Only 7 - 3 - 3 = 1 stone is left, fewer than the three needed, so this tap must neither
	// change the count nor close the dialog.
	tap("btnCompose"); // refused
	tick(0.3);
	EXPECT_EQ(readLabel("ttfMaterialNum"), "1/3");
	EXPECT_EQ(readLabel("ttfOneKeyCost"), "0");
	EXPECT_TRUE(ComposeUI::getBuiltInstance());

	// With the one left over, these two make exactly three, so composing all uses up the material
	// and the dialog closes itself.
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

TEST_F(ComposePictureTest, OnlyWeaponSpiritsLeadToTheirScreenAtTheHighestStar)
{
	constexpr int BELL = 30901, GENERAL = 1, HIGHEST_GENERAL_STAR = 15;
	Player &player = *server().findPlayerByName("灯影");
	activateSacredWeapon(player, BELL);
	player.data<SacredWeapons>().all[BELL].star = the<SacredWeaponCfg>().getMaxStar(BELL);
	giveGeneral(player, GENERAL, 1, HIGHEST_GENERAL_STAR);
	// The stars were set on the server, so the client has to query both lists again before a
	// screen can know of them.
	the<SacredWeaponController>().query_info();
	the<GeneralController>().query_info();
	tick(0.3);

	for(auto [spirit, leadsToScreen] : {std::pair{WEAPON_SPIRIT, true}, {GENERAL_SPIRIT, false}}) {
		the<Screens>().show("GetSpecialShowUI", {.record = SEVERAL.at(spirit)});
		tick(0.5);
		EXPECT_EQ(GetSpecialShowUI::getBuiltInstance()->node("nodeActive").visible(), leadsToScreen) << spirit;
		GetSpecialShowUI::closeDlg();
		tick(0.5);
	}
}
