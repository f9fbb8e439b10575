#include "GameTest.h"
#include "features/role/RoleController.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/shiningweapon/ShiningWeaponUI.h"
#include "features/title/TitleController.h"
#include "features/title/TitleUI.h"
#include "features/wing/TriedWingUI.h"
#include "features/wing/WingController.h"
#include "features/wing/WingUI.h"
#include "gameserver/Bag.h"
#include "gameserver/Finery.h"
#include "gameserver/Progress.h"

namespace {
class FineryPictureTest : public GamePictureTest {
protected:
	FineryPictureTest()
	{
		enterGame();
		player = server().player("灯影").get();
		give(*player, {{RewardType::eExp, 900000}, {RewardType::eCoin, 3580000}, {RewardType::eGold, 12180}});
		settle();
	}
	Player *player;
};
}

TEST_F(FineryPictureTest, AWingIsLentChosenAndWorn)
{
	TriedWingUI::showDlg();
	tick(1);
	picture("wings_trial");
	tap("btnAction");
	ASSERT_TRUE(wait([] { return the<RoleController>().get_wing_id() == 1; }));
	TriedWingUI::closeDlg();
	giveWing(*player, 2);
	WingUI::showDlg();
	tick(1);
	tapRow("nodeList", 2);
	tick(1);
	picture("wings");
	tap("ttfAction");
	ASSERT_TRUE(wait([] { return the<RoleController>().get_wing_id() == 2; }));
	EXPECT_EQ(label("ttfAction"), "卸下");
	WingUI::closeDlg();
	tick(4);
	picture("wings_in_town");
}

TEST_F(FineryPictureTest, ATitleHangsOverWhoBearsIt)
{
	giveTitle(*player, 2);
	giveTitle(*player, 8);
	TitleUI::showDlg();
	tick(1);
	tapRow("nodeList", 2);
	tap("btnWear");
	ASSERT_TRUE(wait([] { return the<RoleController>().get_title_id() == 2; }));
	tick(3);
	picture("titles");
}

TEST_F(FineryPictureTest, AWeaponIsGivenLightStarByStar)
{
	player->its<Glow>().star = 24;
	putIntoBag(*player, 91270001, 100);
	ShiningWeaponUI::showDlg();
	tick(2);
	picture("weapon_glow");
	player->its<Glow>().star = 29;
	for(int i = 0; i < 40 && player->its<Glow>().star < 30; i++)
		tap("btnUpstar");
	tick(1);
	picture("weapon_glow_level");
	tap("btnClosePanel");
	EXPECT_FALSE(seen("btnClosePanel"));
	tap("btnNext");
	EXPECT_EQ(label("ttfPage"), "4级灵光") << "what is still to be reached";
	tap("btnPrev");
	tap("btnUse");
	ASSERT_TRUE(wait([] { return the<RoleController>().get_shining_weapon_id() == 7303; }));
}
