/*
 * Checks the dialog of a box that can be claimed only after enough recharge, by changing account
 * and bag on the server and reading what the client shows. The dialog is closed and opened again
 * after the recharge changes, so that it starts from the new amount.
 */
#include "GameTest.h"
#include "Shown.h"
#include "features/pack/BagGoods.h"
#include "features/pack/PackRules.h"
#include "features/pack/PreferentialGiftBagUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "gameserver/Recharge.h"
#include "net/messages/pt_15.h"

namespace {
constexpr int OTHER_BOX = 85050002;

const Shown box([] { PreferentialGiftBagUI::showDlg(ScreenArg{RED_BOX}); });

class GiftBoxTest : public GameTest {
protected:
	GiftBoxTest() { enterGame(); }

	Player &player() { return *server().onlinePlayers()[0]; }
	void openBox(int boxId)
	{
		the<Screens>().show("PreferentialGiftBagUI", {boxId});
		tick(0.8);
	}
	void claimReward()
	{
		tap("btnGetReward");
		tick(0.5);
	}
};
}

TEST_F(GiftBoxTest, BoxOpensAfterSufficientRecharge)
{
	auto &bag = player().data<Bag>();
	putIntoBag(player(), RED_BOX, 1);
	player().data<Account>().boughtGold = 299;
	openBox(RED_BOX);
	EXPECT_EQ(readLabel("labelProgressNum"), "299/300");
	EXPECT_TRUE(findVisibleNode("nodeRecharge"));
	EXPECT_FALSE(findVisibleNode("nodeGetReward"));
	EXPECT_FALSE(isGiftBagCanUse(RED_BOX));

	PreferentialGiftBagUI::closeDlg();
	tick(0.5);
	player().data<Account>().boughtGold = 300;
	openBox(RED_BOX);
	EXPECT_TRUE(isGiftBagCanUse(RED_BOX));

	const int goldBefore = the<RoleController>().get_gold();
	for(const int goodsInBox : {91170001, 82140201})
		putIntoBag(player(), goodsInBox, 1);
	// The bag already holds the box and two other goods, more than one cell can take, so the claim
	// must fail.
	bag.cellCount = 1;
	claimReward();
	EXPECT_TRUE(PreferentialGiftBagUI::getBuiltInstance()) << "the dialog stays open if the bag is full";

	// Now there are as many cells as entries. None is free, so the claim succeeds only because the
	// content joins goods already held.
	bag.cellCount = bag.goods.size();
	claimReward();
	EXPECT_FALSE(PreferentialGiftBagUI::getInstance()) << "the goods fit onto those in the bag";
	EXPECT_EQ(the<RoleController>().get_gold(), goldBefore + 30);
	EXPECT_EQ(bag.count(RED_BOX), 0);
}

TEST_F(GiftBoxTest, RefusedBoxDoesNotBlockOtherBoxes)
{
	// Any ret but 0 is a refusal: RED_BOX gets 1 and OTHER_BOX gets 0. The first request must
	// leave nothing behind that stops the second.
	server().answer<RequestRechargeGiftBag>([](Player &, const RequestRechargeGiftBag &request) {
		return RechargeGiftBag{.ret = uint8_t(request.gift_base_id != OTHER_BOX)};
	});
	openBox(RED_BOX);
	EXPECT_FALSE(PreferentialGiftBagUI::getBuiltInstance());
	openBox(OTHER_BOX);
	EXPECT_TRUE(PreferentialGiftBagUI::getBuiltInstance());
}
