/*
 * Opens the workshop's tabs and the jade and weapon screens from one table and presses their
 * buttons, without money, with money and materials, and after connections lost during requests.
 * The fixture enters the game, and a test then prepares the hero before it passes the table to the
 * functions inherited from the base class.
 */
#include "features/EveryButton.h"
#include "features/equip/EquipInlayUI.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/equip/JadeStoneSuiteUI.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "features/weapon/WeaponUI.h"
#include "gameserver/Armory.h"

namespace {
class EveryButtonTest : public EveryButton {
protected:
	EveryButtonTest() { enterGame(); }

	// EquipUI has six entries, one for each tab. The chooser's 8214 is the kind of jade: 82140101
	// / 10000 = 8214.
	static inline const TestedScreen SCREENS[] = {
		{"strengthen", [] { EquipUI::showDlg(ScreenArg{}); }},
		{"compose", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabCompose}); }},
		{"inlay", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabInlay}); }},
		{"decompose", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabDecompose}); }},
		{"quality", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::UpgradeQuality}); }},
		{"wash", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabXilian}); }},
		{"chooser",
		 [] {
			 EquipInlayUI::showDlg(InlayWish{EquipSubtype::eCloth, 1, 8214});
		 }},
		{"resonance", [] { JadeStoneSuiteUI::showDlg(); }},
		{"weapon", [] { WeaponUI::showDlg(); }},
		{"stones", [] { WeaponStoneUI::showDlg(); }},
		{"shop", [] { WeaponStoneShopUI::showDlg(); }},
	};

	void fillBags()
	{
		for(int goods : {82140101, 82140201, 82010101, 80310303, 81400101, 91220001, WASH_STONE})
			putIntoBag(player(), goods, 60);
		// 86019001 is listed twice, so two such stones are added.
		for(int stone : {86010101, 86010102, 86010201, 86019001, 86019001})
			addStoneToBag(player(), stone);
		tick(0.2);
	}
};
}

TEST_F(EveryButtonTest, EveryButtonCanBePressedWithoutMoney)
{
	prepareForWorkshop(player(), 35, 0);
	// `prepareForWorkshop` takes only the coins as a parameter and has just set gold and fighting
	// spirit to amounts above 0.
	player().role.ga.gold = player().role.ga.fighting_spirit = 0;
	for(int purse : {RewardType::eGold, RewardType::eFightingSpirit})
		sendCurrencyAmount(player(), purse);
	tick(0.2);
	pressAll(SCREENS);
	EXPECT_EQ(player().role.ga.coin, 0);
	EXPECT_GT(pressCount, 100);
}

TEST_F(EveryButtonTest, PressingAllButtonsWithMaterialsRaisesThePower)
{
	prepareForWorkshop(player());
	fillBags();
	const int powerBefore = the<RoleController>().get_power();
	pressAll(SCREENS);
	EXPECT_GT(the<RoleController>().get_power(), powerBefore);
	// 3580000 is the default of `prepareForWorkshop`, so both have to change together.
	EXPECT_LT(player().role.ga.coin, 3580000);
}

TEST_F(EveryButtonTest, NoScreenStaysLockedAfterALostConnection)
{
	prepareForWorkshop(player());
	fillBags();
	for(auto &screen : SCREENS) {
		// The same screen is opened again after the lost connection, when a leftover lock would
		// show.
		disconnectDuringRequests(screen);
		pressAll(screen);
	}
}
