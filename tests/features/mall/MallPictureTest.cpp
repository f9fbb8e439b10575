/*
 * Saves pictures of the shops, the merchant and the gift box, once for each window size. A test
 * first gives the player money and goods and replaces the server's answers with fixed ones, so
 * that the pictures don't depend on what the server would offer. Then it opens the screen, which
 * asks the server for its content, and waits before each picture until the screen has settled.
 */
#include "WindowPictureTest.h"
#include "core/Enums.h"
#include "features/activity/ActivityRecords.h"
#include "features/mall/MallBuyUI.h"
#include "features/pack/PreferentialGiftBagUI.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_15.h"

namespace {
class MallPictureTest : public WindowPictureTest {
protected:
	MallPictureTest() { enterGame(); }

	void openScreen(const char *screen, const ScreenArg &arg = {})
	{
		the<Screens>().show(screen, arg);
		// If the screen isn't built in time, the ASSERT leaves just this helper and the test goes
		// on to its pictures.
		ASSERT_TRUE(wait([=] { return the<Screens>().findScreen(screen)->isBuilt(); }));
		tick(1.5);
	}
	Player &player() { return *server().onlinePlayers()[0]; }
};
// A narrow window, 1024 / 768 = 1.33, and a wide one, 1422 / 640 = 2.22.
INSTANTIATE_TEST_SUITE_P(Windows, MallPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(MallPictureTest, TheShop)
{
	giveRewards(player(),
				{{RewardType::eGold, 12680}, {RewardType::eCoin, 3580000}, {RewardType::eFightingSpirit, 1240}});
	// Has to be set before openScreen, because the goods are requested when the screen opens.
	server().answer<RequestMainShopGoods>([](Player &, const RequestMainShopGoods &) {
		return MainShopGoods{{{101, 80, -1, -1},
							  {102, 100, -1, -1},
							  {104, 85, -1, 0},
							  {105, 100, -1, -1},
							  {107, 100, -1, 1},
							  {106, 100, -1, -1},
							  {108, 100, -1, -1},
							  {115, 100, -1, 2}}};
	});
	putIntoBag(player(), 91170001, 36);
	putIntoBag(player(), 91130001, 2);
	openScreen("MallUI", {.number = MallType::TypeMall});
	savePictureWithWidth("shop");

	tapRow("nodeList", 1);
	tick(0.6);
	for(int i = 0; i < 3; i++)
		tap("btnAdd");
	tick(0.5);
	savePictureWithWidth("shop_buy");

	tap("btnConfirm");
	tick(3);
	tap("btnTab2");
	tick(0.5);
	savePictureWithWidth("shop_merchant");

	tapRow("nodeList", 2);
	tick(0.6);
	savePictureWithWidth("shop_buy_whole");

	MallBuyUI::closeDlg();
	tick(0.5);
	tap("btnTab4");
	tick(0.5);
	savePictureWithWidth("shop_arena");
}

TEST_P(MallPictureTest, TheMerchant)
{
	giveRewards(player(), {{RewardType::eFightingSpirit, 1240}});
	putIntoBag(player(), 91130001, 2);
	server().answer<RequestMysticShopGoods>([](Player &, const RequestMysticShopGoods &) {
		return MysticShopGoods{6138,
							   2,
							   {{1, 201, 100, 0},
								{2, 205, 75, 0},
								{3, 211, 100, 0},
								{4, 209, 100, 1},
								{5, 213, 100, 0},
								{6, 202, 100, 0}}};
	});
	openScreen("MysticMallUI");
	savePictureWithWidth("merchant");

	tap("btnBuy");
	tick(0.5);
	savePictureWithWidth("merchant_asks");
}

TEST_P(MallPictureTest, TheShopForPoints)
{
	*currencyAmount(player(), RewardType::eShootHalberdPoint) = 640;
	openScreen("MallUI2", {.number = MallType::TypeShootHalberdMall, .record = Activity()});
	savePictureWithWidth("shop_points");
}

TEST_P(MallPictureTest, GiftBoxBeforeAndAfterRecharge)
{
	RechargeGiftBag box{
		.charge_need = 980, .rewards = {{1, 200}, {3, 1, 81310303}, {3, 20, 91170001}}, .already_charge = 600};
	// The lambda holds box by reference, so a later change to box shows up in the next answer. box
	// must therefore outlive the requests.
	server().answer<RequestRechargeGiftBag>([&](Player &, const RequestRechargeGiftBag &) { return box; });
	openScreen("PreferentialGiftBagUI", {.number = 85050001});
	savePictureWithWidth("gift_box");

	// Closed and opened again, so that the screen asks the server anew and gets the changed box.
	PreferentialGiftBagUI::closeDlg();
	tick(0.5);
	// Raises the amount from 600 to exactly charge_need, the smallest one that reaches the goal.
	box.already_charge = 980;
	openScreen("PreferentialGiftBagUI", {.number = 85050001});
	savePictureWithWidth("gift_box_open");
}
