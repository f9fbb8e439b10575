/*
 * Presses the buttons of the shops and related screens, then cuts the connection during their
 * requests, and finally checks that client and server still agree on gold and coins.
 */
#include "features/EveryButton.h"
#include "features/camp/CampBankUI.h"
#include "features/draw/DrawUI.h"
#include "features/mall/MallUI.h"
#include "features/mall/MallUI2.h"
#include "features/mall/MysticMallUI.h"
#include "features/recharge/RechargeUI.h"
#include "features/role/RoleController.h"

namespace {
class ShopButtonsTest : public EveryButton {
protected:
	ShopButtonsTest() { enterGame(); }

	static inline const TestedScreen SCREENS[] = {
		{"bank", [] { CampBankUI::showDlg(); }},
		{"shop", [] { MallUI::showDlg(); }},
		{"the guild's", [] { MallUI::showDlg(ScreenArg{MallType::TypeUnionMall}); }},
		{"for points", [] { MallUI2::showDlg(ScreenArg{MallType::TypeRechargePointMall}); }},
		{"merchant", [] { MysticMallUI::showDlg(); }},
		{"lottery", [] { DrawUI::showDlg(); }},
		{"recharge", [] { RechargeUI::showDlg(); }},
	};
};
}

TEST_F(ShopButtonsTest, NoButtonLocksTheScreen)
{
	for(auto &screen : SCREENS) {
		pressAll(screen);
		disconnectDuringRequests(screen);
	}
	// Keeps the test from passing when hardly any button was found and pressed. The balances below
	// are compared after all screens, so a deviation can stem from any of them.
	EXPECT_GT(pressCount, 20);
	EXPECT_EQ(the<RoleController>().get_gold(), player().role.ga.gold);
	EXPECT_EQ(the<RoleController>().get_coin(), player().role.ga.coin);
}
