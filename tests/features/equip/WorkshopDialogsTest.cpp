/*
 * Tests the dialogs around the workshop: inlaying, jade resonance, inheritance, decomposing and
 * the sources of materials. The fixture enters the game, prepares the hero and waits for the
 * replies, so a test starts with equal data on both sides. Tests then change the server's items or
 * the client's copy directly, tap buttons by name, and check visible nodes or the messages that
 * the server received. Some replies and events are sent by hand, to reach states that the server
 * wouldn't produce at that moment.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "core/MultiLang.h"
#include "features/equip/DecomposeUI.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipInheritUI.h"
#include "features/equip/EquipInlayUI.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/equip/JadeStoneSuiteUI.h"
#include "features/equip/MaterialOutPutUI.h"
#include "features/equip/MaterialSources.h"
#include "features/equip/WorkshopGoods.h"
#include "net/GameSocket.h"
#include "scene/Dress.h"

namespace {
constexpr int BETTER_JADE = 82140201;
constexpr int FRAGMENT = 80310303;
constexpr int GOODS_WITHOUT_SOURCE = 86010101;

// The dialogs that belong to the workshop.
class WorkshopDialogsTest : public GameTest {
protected:
	WorkshopDialogsTest()
	{
		// The game has to be entered first, since `player()` takes the first player who is online.
		enterGame();
		prepareForWorkshop(player());
		tick(0.2);
	}
	Player &player() { return *server().onlinePlayers()[0]; }
	std::string shownStep() { return dynamic_cast<Label &>(*findVisibleNode("ttfStep")).text(); } // of the left panel
	// Waits until the screen is built before closing it, so that a whole cycle of opening and
	// closing takes place.
	template <class Screen> void openAndClose()
	{
		Screen::showDlg();
		ASSERT_TRUE(wait([] { return Screen::getBuiltInstance(); }));
		tick(0.5);
		Screen::closeDlg();
		tick(0.5);
	}
	static DATA_GOODS_BRIEF makeHat(int step, int decomposeCoin = 0)
	{
		DATA_GOODS_BRIEF item{.id = ObjId(7), .goods_id = HAT, .num = 1, .equip_info = newEquipInfo(HAT)};
		item.equip_info->strengthen_step = step;
		item.equip_info->decompose_coin = decomposeCoin;
		return item;
	}
};
}

TEST_F(WorkshopDialogsTest, InlayingNeedsCoinsAndOnlyOneRequestRunsAtATime)
{
	putIntoBag(player(), ATTACK_JADE, 1);
	putIntoBag(player(), BETTER_JADE, 1);
	tick(0.2);
	EquipInlayUI::showDlg(InlayWish{EquipSubtype::eCloth, 1, ATTACK_JADE / 10000});
	tick(0.7);
	const int coins = the<RoleController>().getRoleInfo().coin;
	// Changes only the client's copy. The server still has the full amount, so the alert has to
	// come from the client's own check.
	the<RoleController>().getRoleInfo().coin = 499;
	tap("btnInlay");
	tapAlertButton("btnOk");
	EXPECT_TRUE(isAlertActive()) << "an alert opens if coins are missing";

	hideAlert();
	EXPECT_EQ(server().countReceived<InsertJadeStone>(), 0);

	the<RoleController>().getRoleInfo().coin = coins;
	// Without a reply the first request stays open, which keeps the lock in place for the next
	// tap.
	server().ignoreMessage<InsertJadeStone>();
	tap("btnInlay");
	tapAlertButton("btnOk");
	tap("btnInlay");
	EXPECT_FALSE(isAlertActive()) << "taps are ignored until the first reply";

	// Stands in for the server's answer. A `ret` of 4 counts as a refusal here, and has to release
	// the lock just as a success would.
	the<GameSocket>().dispatchMessage(JadeStoneInserted{.ret = 4});
	tap("btnInlay");
	EXPECT_TRUE(isAlertActive()) << "the player can try again after a refusal";
}

TEST_F(WorkshopDialogsTest, HighestActiveJadeResonanceIsShownFirst)
{
	for(auto &[part, item] : player().data<Wardrobe>().worn)
		for(auto &hole : item.equip_info->hole_infos)
			hole.base_goods_id = ATTACK_JADE;
	JadeStoneSuiteUI::showDlg();
	ASSERT_TRUE(wait([] { return JadeStoneSuiteUI::getBuiltInstance(); }));
	tick(0.5);
	// Several resonances can match at once, so the highest id among them is the expected page. It
	// must be above 1, or there would be no previous page to test.
	int highestActive = 0;
	for(const auto &suite : the<EquipController>().getJadeStoneSuiteInfo())
		if(suite.match)
			highestActive = std::max<int>(highestActive, suite.id);
	ASSERT_GT(highestActive, 1);
	EXPECT_TRUE(findVisibleNode("btnPrev"));

	// With 3 as the highest active one, two taps lead over page 2 to page 1.
	for(int page = highestActive; page > 1; page--) {
		tap("btnPrev");
		tick(0.5);
	}
	EXPECT_FALSE(findVisibleNode("btnPrev")) << "there is no page before the first";
	EXPECT_TRUE(findVisibleNode("btnNext"));
}

TEST_F(WorkshopDialogsTest, NewJadeResonanceChangesTheHerosLook)
{
	ASSERT_EQ(getHeroEquipment().jadeStones, 0);
	for(auto &[part, item] : player().data<Wardrobe>().worn)
		for(auto &hole : item.equip_info->hole_infos)
			hole.base_goods_id = ATTACK_JADE;
	// The holes were changed directly in the server's data, so the attributes have to be updated
	// before the client can show a new look.
	updateWornAttributes(player());
	tick(0.2);
	EXPECT_GT(getHeroEquipment().jadeStones, 0);
}

TEST_F(WorkshopDialogsTest, InheritanceDialogOpensOnceAndClosesByItself)
{
	EquipmentUpgradesTransferred transfer{
		.goods_info1 = makeHat(12), .goods_info2 = makeHat(0), .goods_info3 = makeHat(12)};
	EquipInheritUI::showDlg(transfer);
	tick(0.3);
	EXPECT_EQ(shownStep(), "12");

	// Step 5 differs from the 12 on display, so the label reveals which of the two messages is
	// shown.
	transfer.goods_info1 = makeHat(5);
	EquipInheritUI::showDlg(transfer);
	tick(0.1);
	EXPECT_EQ(shownStep(), "12") << "the second message doesn't change the open dialog";
	// The dialog has to be gone before the next call, which would otherwise be ignored like the
	// second one.
	EXPECT_TRUE(wait([] { return !EquipInheritUI::getInstance(); }, 8));

	EquipInheritUI::showDlg(transfer);
	tick(0.3);
	EXPECT_EQ(shownStep(), "5");
}

TEST_F(WorkshopDialogsTest, DecomposeDialogListsTheMaterialsThePlayerGetsBack)
{
	DATA_GOODS_BRIEF item = makeHat(3, 500);
	// Jade in the holes adds to the returned materials, which helps to fill the six slots checked
	// below.
	for(auto &hole : item.equip_info->hole_infos)
		hole.base_goods_id = ATTACK_JADE;
	DecomposeUI::showDlg(item);
	tick(0.3);
	for(int place = 1; place <= 6; place++)
		EXPECT_GE(findVisibleNode("nodeReturn" + std::to_string(place))->children().size(), 2u)
			<< "icon and name are shown in slot " << place;

	tap("btnDecompose");
	tick(0.1);
	EXPECT_EQ(server().lastReceived<DecomposeEquipment>()->equip_id, item.id);
	EXPECT_TRUE(DecomposeUI::getBuiltInstance()) << "the dialog stays open after a refusal";

	// The server has refused the request, so the success is triggered by hand to see the dialog
	// close.
	the<Event>().Trigger(ON_DECOMPOSE_SUCCESS, Decomposed{[] {}});
	EXPECT_FALSE(DecomposeUI::getBuiltInstance());
}

TEST_F(WorkshopDialogsTest, MaterialDialogListsTheSources)
{
	EquipUI::showDlg(ScreenArg{.number = EquipTab::UpgradeQuality});
	tick(0.5);
	MaterialOutPutUI::showDlg(FRAGMENT);
	// A second call while the dialog is open. The list must still have the sources of the
	// fragment, not those of the hat.
	MaterialOutPutUI::showDlg(HAT);
	tick(0.5);
	EXPECT_TRUE(EquipUI::getBuiltInstance()) << "the workshop stays open beside the dialog";
	const auto &sources = dynamic_cast<ListView &>(*findVisibleNode("nodeList")->children()[0]);
	EXPECT_EQ(sources.get_total_cell(), int(getMaterialSources(FRAGMENT).size()));
	EXPECT_FALSE(findVisibleNode("ttfNone"));

	tap(*sources.get_item(1));
	tick(0.2);
	EXPECT_TRUE(MaterialOutPutUI::getBuiltInstance()) << "the dialog stays open if the barrier is locked";

	MaterialOutPutUI::closeDlg();
	tick(0.5);
	MaterialOutPutUI::showDlg(GOODS_WITHOUT_SOURCE);
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("ttfNone"));
}

TEST_F(WorkshopDialogsTest, ReturnCallbackRunsOnceWhenTheWorkshopCloses)
{
	int returnCount = 0;
	// The callback refers to a local variable, so it has to run before the test ends. Closing the
	// resonance dialog must not use it up; the first closing of the workshop does.
	the<EquipController>().setReturnUI([&] { returnCount++; });

	openAndClose<JadeStoneSuiteUI>();
	EXPECT_EQ(returnCount, 0);

	openAndClose<EquipUI>();
	EXPECT_EQ(returnCount, 1);
	openAndClose<EquipUI>();
	EXPECT_EQ(returnCount, 1) << "the callback runs only once";
}
