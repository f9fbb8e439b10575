/*
 * Presses the buttons on the screens of wings, titles and the weapon's glow and checks that the
 * screen stays usable with and without finery, and when the connection breaks during a request.
 * SCREENS is the list that these tests share. Two further tests send requests that have to be
 * refused and compare the message shown to the player.
 */
#include "core/MultiLang.h"
#include "features/EveryButton.h"
#include "features/Refusals.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/shiningweapon/ShiningWeaponUI.h"
#include "features/title/TitleUI.h"
#include "features/wing/TriedWingUI.h"
#include "features/wing/WingUI.h"
#include "gameserver/Finery.h"

// The buttons of wings, titles and the glow of weapons.
namespace {
constexpr int GLOW_SAND = ShiningWeaponController::GOODS_ID, GLOW_CHARM = 91290001; // the charm protects stars

class FineryButtonsTest : public EveryButton {
protected:
	static constexpr int MATERIALS = 90; // of each kind

	FineryButtonsTest() { enterGame(); }

	void giveMoneyAndFinery()
	{
		constexpr int WING = 1;
		giveRewards(player(), {{RewardType::eExp, 900000}, {RewardType::eCoin, 3580000}, {RewardType::eGold, 12180}});
		closeTownDialogs();
		for(int goods : {GLOW_SAND, GLOW_CHARM})
			putIntoBag(player(), goods, MATERIALS);
		giveWing(player(), WING);
		giveTitle(player(), SEVEN_DAYS);
		tick(0.5);
	}

	static inline const TestedScreen SCREENS[] = {
		{"glow", [] { ShiningWeaponUI::showDlg(); }},
		{"wings", [] { WingUI::showDlg(); }},
		{"a wing on trial", [] { TriedWingUI::showDlg(); }},
		{"titles", [] { TitleUI::showDlg(); }},
	};
};

using ShiningWeaponRefusalTest = RefusalTest;
}

TEST_F(FineryButtonsTest, ButtonsDoNotLockTheScreenWithoutFinery)
{
	pressAll(SCREENS);
}

TEST_F(FineryButtonsTest, ButtonsDoNotLockTheScreenWithFinery)
{
	giveMoneyAndFinery();
	pressAll(SCREENS);
	// Shows that the presses really led to upgrades. Otherwise the test would also pass if the
	// buttons did nothing.
	EXPECT_LT(player().data<Bag>().count(GLOW_SAND), MATERIALS) << "the buttons have used no sand";
}

TEST_F(FineryButtonsTest, LostConnectionDoesNotLockTheScreen)
{
	giveMoneyAndFinery();
	disconnectDuringRequests(SCREENS);
}

TEST_F(ShiningWeaponRefusalTest, NextStarNeedsSandAndACharmForProtection)
{
	const auto upgrade = [](bool buysMissingItems, bool protectsStars) {
		the<ShiningWeaponController>().weapon_upstar(1, buysMissingItems, protectsStars);
	};
	// No sand has been put into the bag yet. Allowing the purchase of missing items leads to a
	// different refusal, as the lack of sand alone no longer decides.
	expectRefusal([=] { upgrade(false, false); }, "流光砂");
	expectRefusal([=] { upgrade(true, false); }, text("shining_weapon.scmd_15071_ret_4"));

	// Five pieces are enough to get past the check for sand, so that the missing charm is now the
	// reason for the refusal.
	putIntoBag(*player, GLOW_SAND, 5);
	expectRefusal([=] { upgrade(false, true); }, text("shining_weapon.scmd_15071_ret_5"));
}

TEST_F(ShiningWeaponRefusalTest, GlowMustBeReachedBeforeItsUse)
{
	constexpr int FIRST_LEVEL = 1;
	// The newcomer's glow has not reached the first level yet.
	expectRefusal([] { the<ShiningWeaponController>().use_weapon(FIRST_LEVEL); },
				  text("shining_weapon.scmd_15072_ret_1"));
}
