/*
 * Saves pictures of the store, its page of VIP levels and the two messages after a purchase, once
 * for each window size. The player's account is filled in directly, so no purchase has to be made.
 * The two messages are opened with made-up contents.
 */
#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/recharge/PurchaseUI.h"
#include "features/recharge/RechargeUI.h"
#include "gameserver/Recharge.h"

namespace {
class RechargePictureTest : public Grown<WindowPictureTest> {};
INSTANTIATE_TEST_SUITE_P(Windows, RechargePictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(RechargePictureTest, StoreAndPurchaseScreens)
{
	constexpr int VIP = 39;
	// Has to be filled in before the store opens, since the screen shows what the server sends at
	// that time.
	auto &account = player().data<Account>();
	account.boughtGold = 3240;
	account.purchaseCounts = {{98, 1}, {328, 1}};
	account.cardDays[25] = 12;
	player().role.ga.vip = 4;
	// The line above changes only the server's data. This message tells the client about the new
	// level.
	player().push(HeroAttributesChanged{{{VIP, 4}}});
	RechargeUI::showDlg();
	ASSERT_TRUE(wait([] { return RechargeUI::getBuiltInstance(); }));
	tick(1);
	savePictureWithWidth("recharge");

	tap("btnTequan");
	tick(1);
	savePictureWithWidth("recharge_levels");

	RechargeUI::closeDlg();
	RechargeSuc::showDlg(GoldRecharged{.gold = 12960, .vip = 5, .next_vip = 6, .need_gold = 3520});
	tick(1);
	savePictureWithWidth("recharge_done");

	RechargeSuc::closeDlg();
	MonthCardSuc::showDlg(MonthCardBought{.gold = 250, .remain_day = 30});
	tick(1);
	savePictureWithWidth("recharge_card");
}
