/*
 * Takes pictures of wings, titles and the weapon's glow, on their screens as well as on the heroes
 * in town and in a fight. The constructor creates a second player in town and gives the own hero
 * experience and money. The tests then hand out finery on the server's side, use the screens as a
 * player would, and wait until the client knows the new wing, title or glow before the picture is
 * taken.
 */
#include "GameTest.h"
#include "features/role/RoleController.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/shiningweapon/ShiningWeaponUI.h"
#include "features/title/TitleUI.h"
#include "features/wing/TriedWingUI.h"
#include "features/wing/WingController.h"
#include "features/wing/WingUI.h"
#include "gameserver/Bag.h"
#include "gameserver/Finery.h"
#include "gameserver/Looks.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"

namespace {
class FineryPictureTest : public GamePictureTest {
protected:
	FineryPictureTest()
	{
		friendPlayer = server().createRole("friend", "友人", Career::eFefan, GenderType::Male);
		friendPlayer->scene = TOWN;
		// The friend stands 130 units beside the starting point, so that the two heroes don't
		// cover each other.
		friendPlayer->x = BORN_X + 130;
		enterGame();
		player = server().findPlayerByName("灯影").get();
		giveRewards(*player, {{RewardType::eExp, 900000}, {RewardType::eCoin, 3580000}, {RewardType::eGold, 12180}});
		closeTownDialogs();
	}
	Player *player;
	std::shared_ptr<Player> friendPlayer;
};
}

TEST_F(FineryPictureTest, WingScreensAndWingsInTown)
{
	TriedWingUI::showDlg();
	tick(1);
	savePicture("wings_trial");

	tap("btnAction");
	ASSERT_TRUE(wait([] { return the<RoleController>().get_wing_id() == 1; }));
	TriedWingUI::closeDlg();
	giveWing(*player, 2);
	WingUI::showDlg();
	tick(1);
	tapRow("nodeList", 2);
	tick(1);
	savePicture("wings");

	tap("ttfAction");
	ASSERT_TRUE(wait([] { return the<RoleController>().get_wing_id() == 2; }));
	// The button now offers to take the wings off, since the selected ones are worn.
	EXPECT_EQ(readLabel("ttfAction"), "卸下");

	WingUI::closeDlg();
	tick(4);
	savePicture("wings_in_town");
}

TEST_F(FineryPictureTest, TitleCanBeWorn)
{
	giveTitle(*player, 2);
	giveTitle(*player, 8);
	TitleUI::showDlg();
	ASSERT_TRUE(wait([] { return TitleUI::getBuiltInstance(); }));
	tick(1);
	tapRow("nodeList", 2);
	tap("btnWear");
	ASSERT_TRUE(wait([] { return the<RoleController>().get_title_id() == 2; }));
	tick(3);
	savePicture("titles");
}

TEST_F(FineryPictureTest, WeaponGlowGainsStarsAndLevels)
{
	player->data<Glow>().star = 24;
	putIntoBag(*player, 91270001, 100);
	ShiningWeaponUI::showDlg();
	tick(2);
	savePicture("weapon_glow");

	// One star below the next level, which begins at 30. An attempt can fail, so up to 40 taps are
	// made, and the loop ends as soon as the star is there.
	player->data<Glow>().star = 29;
	for(int i = 0; i < 40 && player->data<Glow>().star < 30; i++)
		tap("btnUpstar");
	tick(1);
	savePicture("weapon_glow_level");
	tap("btnClosePanel");
	EXPECT_FALSE(findVisibleNode("btnClosePanel"));

	tap("btnNext");
	EXPECT_EQ(readLabel("ttfPage"), "4级灵光") << "the next level to reach can be viewed";

	// The page of level 4 was just a view ahead. Going back leads to level 3, which has been
	// reached and can be used.
	tap("btnPrev");
	tap("btnUse");
	ASSERT_TRUE(wait([] { return the<RoleController>().get_shining_weapon_id() == 7303; }));
}

TEST_F(FineryPictureTest, WingsAndGlowShowInTownAndInAFight)
{
	constexpr int WING = 47, GLOW = 50;
	// The looks are set directly, so the players need not own these wings or glows. Different
	// wings make it visible whose are drawn on whom.
	for(auto [who, wing] : {std::pair(player, 2), {friendPlayer.get(), 9}}) {
		changeLook<PlayerWingsChanged>(*who, WING, &DATA_GEN_ATTR::wing_id, wing);
		changeLook<PlayerWeaponGlowChanged>(*who, GLOW, &DATA_GEN_ATTR::shining_weapon, 7301);
	}

	tick(2);
	savePicture("finery_in_town");
	enterBarrier(41000201);
	tick(3);
	savePicture("finery_in_a_fight");
}
