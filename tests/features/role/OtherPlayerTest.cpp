/*
 * Checks the screen with another player's details and the one that compares his strength with the
 * hero's. Some tests hand a made-up profile straight to the screen, others create a rival on the
 * server and request his data, which covers the whole way from the request to the opened screen.
 * Both screens choose their pages by the rows of a list, which openPage() taps. The comparison
 * reads two bars, one for each player.
 */
#include "GameTest.h"
#include "Shown.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "engine/Gauge.h"
#include "features/role/OtherPlayerUI.h"
#include "features/role/RoleController.h"
#include "features/role/StrengthCompareUI.h"
#include "gameserver/Generals.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Strength.h"
#include "gameserver/Wardrobe.h"
#include "ui/UIMgr.h"

namespace {
// The checks rely on these values: dodge is 77, tenacity is left out and so shows as 0, and one of
// the four skills is the normal attack. The id 77 is also what a comparison request for this
// player must carry.
PlayerProfile makePlayerInfo()
{
	return {.player_id = ObjId(77),
			.gen_info = {"凌霜", 42, Career::eSword, GenderType::Female, "清风联盟", 86420, 12},
			.battle_info = {.hp = 11700, .total_defence = 1512, .dodge = 77, .crit = 512, .total_attack = 2846},
			.skill_info = {{the<SkillCfg>().getNormalAttackId(Career::eSword), 1, 1, 0},
						   {30201, 3, 1, 1},
						   {30202, 2, 1, 2},
						   {30203, 1, 1, 0}},
			.mount_info = {3, 12, {.hp = 900}},
			.sacredWeapon_info = {{30901, 2, 5}, {30903, 1, 1}, {1, 1, 1}},
			.general_info = {{1, 8, 20, 4200}, {2, 1, 8, 1800}, {3, 2, 3, 900}}};
}
const Shown other([] { OtherPlayerUI::showDlg(makePlayerInfo()); });
const Shown comparison([] { StrengthCompareUI::showDlg(makePlayerInfo().player_id); });

class OtherPlayerPictureTest : public GamePictureTest {
protected:
	OtherPlayerPictureTest() { enterGame(); }
	void openPage(int index)
	{
		tapRow("nodeList", index);
		tick(0.3);
	}
	// Gives the rival one general, one sacred weapon and six pieces of equipment, so that his
	// pages have something to show and his strength isn't zero. The caller gets his id, as the
	// client can only ask for him by that.
	ObjId addRival()
	{
		const auto rival = server().createRole("rival", "凌霜", Career::eSword, GenderType::Female);
		rival->role.ga.lv = 42;
		for(int goods : {81200303, 81320404, 81400303, 81500303, 81600303, 81700303})
			wearNewItem(*rival, goods, 5);
		giveGeneral(*rival, 1, 8, 2);
		rival->data<SacredWeapons>().all[30901] = {.id = ObjId(1), .base_id = 30901, .star = 2, .level = 3};
		// The weapon is stored without its effect on the hero, so its 620 hp are set separately;
		// the page of the sacred weapons must show this number.
		setAttributesFrom(*rival, "sacredweapon", {{BattleAttribute::hp, 620}});
		return rival->id;
	}
};
}

TEST_F(OtherPlayerPictureTest, ShowsOnePagePerFeature)
{
	OtherPlayerUI::showDlg(makePlayerInfo());
	tick(1);
	savePicture("other_player");
	EXPECT_EQ(readLabel("ttfDodge"), "77");
	EXPECT_EQ(readLabel("ttfTenacity"), "0");
	EXPECT_TRUE(findVisibleNode("nodeStrengthCompare"));

	for(int index : {2, 3, 6}) {
		openPage(index);
		savePicture("other_player_" + std::to_string(index));
		findList("nodeList").set_page(2); // scrolls on, since the last icon is only partly visible
	}

	// Page 6 is open after the loop, so the generals are visible and the dodge value of the first
	// page is not.
	EXPECT_TRUE(findVisibleNode("nodeGenerals"));
	EXPECT_FALSE(findVisibleNode("ttfDodge"));
	EXPECT_EQ(findList("nodeSkills").get_total_cell(), 3) << "the normal attack isn't listed";

	OtherPlayerUI::closeDlg();
	tick(0.5);
	// The hero asks for his own profile here. The screen opens by itself when the answer arrives.
	the<RoleController>().query_other_player_info(the<RoleController>().getRoleID());
	tick(0.5);
	EXPECT_TRUE(OtherPlayerUI::getBuiltInstance());
	EXPECT_FALSE(findVisibleNode("nodeStrengthCompare")) << "the player can't be compared with himself";
}

TEST_F(OtherPlayerPictureTest, ComparesStrengthPerFeature)
{
	const ObjId id = addRival();
	the<RoleController>().query_other_player_info(id);
	tick(1);
	openPage(5);
	savePicture("other_player_5");
	EXPECT_EQ(findList("nodeSacredWeapons").get_total_cell(), 1);
	EXPECT_EQ(findList("nodeGenerals").get_total_cell(), 1);

	openPage(4);
	savePicture("other_player_4");
	EXPECT_TRUE(findVisibleNode("ttfSacredWeaponStar"));
	EXPECT_EQ(readLabel("ttfSacredWeaponHp"), "620");

	StrengthCompareUI::showDlg(id);
	tick(1);
	savePicture("strength_compare");
	const StrengthCompareUI &screen = *StrengthCompareUI::getBuiltInstance();
	// The bars are looked up once and read on several pages, so the screen must stay open and keep
	// these nodes while the pages change.
	const Gauge &ownBar = screen.node<Gauge>("sprProcess1"), &otherBar = screen.node<Gauge>("sprProcess2");
	EXPECT_FALSE(findVisibleNode("btnRaise"));

	openPage(2);
	savePicture("strength_compare_equip");
	// All the strength in this feature is the rival's, so his bar is full and the hero's is empty.
	EXPECT_EQ(ownBar.percent(), 0);
	EXPECT_EQ(otherBar.percent(), 100);
	EXPECT_TRUE(findVisibleNode("btnRaise"));
	EXPECT_FALSE(isDialogButtonEnabled("btnRaise")) << "the workshop isn't open at the hero's level";

	openPage(3);
	EXPECT_EQ(ownBar.percent(), 0);
	EXPECT_EQ(otherBar.percent(), 100);
	openPage(6);
	EXPECT_EQ(ownBar.percent(), 0);
	// Two zero strengths have no ratio, and both bars then have to stay at 0.
	EXPECT_EQ(otherBar.percent(), 0) << "neither player has used this feature";

	// Each button leads from one screen to the other. The dialog shown last is at the back of the
	// list, so that is where the opened screen has to be.
	for(const auto &[button, openedScreen] :
		{std::pair("btnCheckInfo", OtherPlayerUI::NAME), {"btnCompare", StrengthCompareUI::NAME}}) {
		tap(button);
		tick(0.1);
		tick(0.5); // after the answer: a sooner tap would count as a double tap
		EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), the<Screens>().findScreen(openedScreen)->dialog()) << button;
	}

	// This profile replaces the rival's in the open screen. The comparison must then ask for the
	// new id 77 and not for the rival kept from before.
	OtherPlayerUI::showDlg(makePlayerInfo()); // a different player
	tick(0.5);
	tap("btnCompare");
	tick(0.5);
	EXPECT_EQ(server().lastReceived<RequestPowerComparison>()->other_player_id, makePlayerInfo().player_id);
}

TEST_F(OtherPlayerPictureTest, LongestNameDoesNotOverlapThePower)
{
	PlayerProfile profile = makePlayerInfo();
	profile.gen_info.name = "WanderingSwordsman"; // eighteen letters
	OtherPlayerUI::showDlg(profile);
	tick(0.5);
	// Both bounds are relative to the parent, so the comparison only holds while the two labels
	// share one.
	EXPECT_LT(findVisibleNode("ttfPlayerName")->boundsInParent().right(),
			  findVisibleNode("labelPowerTitle")->boundsInParent().x);
}
