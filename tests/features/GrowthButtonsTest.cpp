/*
 * Presses the buttons of the screens where a player grows stronger, once without money, once with
 * plenty of it and once while the connection breaks. The fixture prepares the player on the server
 * and lets the client fetch the generals. The table of screens is shared by all three tests, and
 * EveryButton opens each entry and does the tapping.
 */
#include "config/tables/GeneralCfg.h"
#include "features/EveryButton.h"
#include "features/GrownTest.h"
#include "features/attackform/AttackFormUI.h"
#include "features/general/GeneralDetailUI.h"
#include "features/general/GeneralListUI.h"
#include "features/general/GeneralUI.h"
#include "features/general/GeneralUpgradeUI.h"
#include "features/handbook/HandbookUI.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponActivateUI.h"
#include "features/sacredweapon/SacredWeaponBagUI.h"
#include "features/sacredweapon/SacredWeaponComposeUI.h"
#include "features/sacredweapon/SacredWeaponEquipMaterialUI.h"
#include "features/sacredweapon/SacredWeaponSkillSettingUI.h"
#include "features/sacredweapon/SacredWeaponUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeUI.h"
#include "features/skill/TalentAndSkillUI.h"
#include "features/training/TrainingUI.h"
#include "gameserver/Generals.h"

namespace {
constexpr int GUAN = 1, YAN = 2, BELL = 30901, MIRROR = 30903, WICK = 89030101, SHADOW_COPPER = 89030202;

class GrowthButtonsTest : public Grown<EveryButton> {
protected:
	GrowthButtonsTest() : Grown(30, 0)
	{
		// Grown has just handed out 100000 of each of these, whatever number of coins it was
		// given. They are taken away again, and the client is told.
		auto &role = player().role.ga;
		role.gold = role.experience = role.strategy = 0;
		for(int purse : {RewardType::eGold, RewardType::eExperience, RewardType::eVitality})
			sendCurrencyAmount(player(), purse);
		giveGeneral(player(), YAN);
		// The client has to know this general before the table is used, since one entry looks up
		// its details and dereferences the result.
		the<GeneralController>().query_info();
		tick(0.5);
	}
	void giveMoneyAndMaterials()
	{
		// Sets the coins to 5000000 and also refills the other currencies that the constructor
		// emptied.
		levelUpPlayer(5000000);
		for(int goods : {87010001, 87010002, 87010003, 87020001, 87020002, 89020001, 89020002, WICK, 89030102})
			putIntoBag(player(), goods, 99);
		tick(0.5);
	}

	// The lookups are inside the lambdas, so they run when a screen opens and not when the table
	// is created, which is before any test has started its services.
	static inline const TestedScreen SCREENS[] = {
		{"skills", [] { TalentAndSkillUI::showDlg(); }},
		{"generals", [] { GeneralUI::showDlg(); }},
		{"gallery", [] { GeneralListUI::showDlg(); }},
		{"a general to win", [] { GeneralDetailUI::showDlg(*the<GeneralCfg>().get(GUAN)); }},
		{"a general's books", [] { GeneralUpgradeUI::showDlg(*the<GeneralController>().get_general_info(YAN)); }},
		{"formations", [] { AttackFormUI::showDlg(); }},
		{"handbook", [] { HandbookUI::showDlg(); }},
		{"training", [] { TrainingUI::showDlg(); }},
		{"sacred weapons", [] { SacredWeaponUI::showDlg(); }},
		{"a sacred weapon", [] { SacredWeaponUpgradeUI::showDlg(BELL); }},
		{"locked sacred weapon", [] { SacredWeaponActivateUI::showDlg(MIRROR); }},
		{"material of a sacred weapon",
		 [] {
			 SacredWeaponEquipMaterialUI::showDlg(SacredSlot{BELL, 1, WICK});
		 }},
		{"furnace", [] { SacredWeaponComposeUI::showDlg(SHADOW_COPPER); }},
		{"order of sacred weapons", [] { SacredWeaponSkillSettingUI::showDlg(); }},
		{"sacred bag", [] { SacredWeaponBagUI::showDlg(); }},
	};
};
}

TEST_F(GrowthButtonsTest, PoorPlayerCanBuyNothing)
{
	pressAll(SCREENS);
	// Checked on the server, so a purchase that the client merely fails to show would be found
	// too.
	EXPECT_EQ(player().role.ga.coin, 0);
	EXPECT_FALSE(player().data<Generals>().owned.contains(GUAN));
}

TEST_F(GrowthButtonsTest, PressingAllButtonsRaisesThePowerOfARichPlayer)
{
	giveMoneyAndMaterials();
	// Read after the money and materials have arrived, so that only the button presses count as
	// growth.
	const int powerBefore = the<RoleController>().get_power();
	pressAll(SCREENS);
	EXPECT_TRUE(player().data<Generals>().owned.contains(GUAN));
	EXPECT_GT(the<RoleController>().get_power(), powerBefore);
}

TEST_F(GrowthButtonsTest, NoScreenStaysLockedAfterALostConnection)
{
	// A screen gets up to five taps, from its last button backwards, before the line is cut.
	giveMoneyAndMaterials();
	disconnectDuringRequests(SCREENS);
}
