/*
 * Plays through the workshop as a player would: strengthening, washing, inlaying, composing,
 * decomposing and upgrading, with quick second taps, missing replies and lost connections. The
 * fixture enters the game and prepares the hero, a test opens a tab and taps buttons by name, and
 * `tick` lets time pass so that requests and replies travel between client and server. Results are
 * read on both sides: from labels and the client's controllers, and from the server's count of
 * received messages. These counts run through a whole test, so a later check includes the earlier
 * requests. Several tests change the client's copy of a value alone, to see which side notices.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Input.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipInlayUI.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/pack/PackController.h"
#include "gameserver/Activities.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/Navigation.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"

namespace {
constexpr int SWORD = EquipSubtype::eCloth; // This slot shows the career's weapon.

class WorkshopTest : public GameTest {
protected:
	WorkshopTest()
	{
		enterGame();
		prepareForWorkshop(player());
		tick(0.2);
	}

	// The pause after opening matters, because taps right after the screen appears are ignored.
	void openTab(int tab)
	{
		EquipUI::showDlg(ScreenArg{.number = tab});
		tick(0.5);
	}

	Player &player() { return *server().onlinePlayers()[0]; }

	// Reads the client's copy, not the server's. The slot has to hold equipment, since neither
	// pointer is checked.
	static const DATA_EQUIP_INFO &wornEquipInfo(int part)
	{
		return *the<EquipController>().get_load_equip_by_cell(part)->equip_info;
	}

	// Cuts the line from the server's side and gives the client time to notice.
	void disconnect()
	{
		player().line->disconnect();
		tick(0.2);
	}
};
}

// Checks what the player sees meanwhile: steps, coins, power and badges.
TEST_F(WorkshopTest, ASwordIsStrengthenedTenTimes)
{
	openTab(EquipTab::TabStrengthen);
	EquipUI::select_strengthen_equip(SWORD);
	const int powerBefore = the<RoleController>().get_power();

	// An attempt can fail, and then it still costs coins but leaves the step as it was. Therefore
	// the coins are checked each time, and the steps are only counted.
	int successes = 0;
	for(int i = 0; i < 10; i++) {
		const int coinsBefore = the<RoleController>().get_coin();
		const int stepBefore = wornEquipInfo(SWORD).strengthen_step;
		tap("btnStrengthen");
		tick(0.3);
		EXPECT_LT(the<RoleController>().get_coin(), coinsBefore);
		if(wornEquipInfo(SWORD).strengthen_step > stepBefore)
			successes++;
	}

	EXPECT_GE(successes, 6);
	EXPECT_GT(the<RoleController>().get_power(), powerBefore);
	EXPECT_TRUE(findVisibleNode("sprNoteStrengthen"));

	// The hero's level doesn't allow three more steps.
	the<RoleController>().getRoleInfo().lv = player().role.ga.lv = wornEquipInfo(SWORD).strengthen_step + 1;
	// With the sword at step 14, for example, the level is now 15, which leaves room for one step.
	const int coinsBefore = the<RoleController>().get_coin();
	tap("btnStrengthen");
	tick(0.3);
	EXPECT_LT(the<RoleController>().get_coin(), coinsBefore) << "the button still works if one step is possible";
}

// The strengthen button appears where the town has the icon of the workshop.
TEST_F(WorkshopTest, DoubleTapOnTheWorkshopIconStrengthensNothing)
{
	openTab(EquipTab::TabStrengthen);
	const Node &button = *findVisibleNode("btnStrengthen");
	// The centre is kept as plain coordinates, so the taps below work without the button, also
	// while the screen is closed.
	const Vec2 icon = button.localToWorld({button.size().width / 2, button.size().height / 2});
	EquipUI::closeDlg();
	tick(0.5);
	tap(icon);
	EquipUI::showDlg();
	// The second tap comes a quarter of a second after opening, when the button is already at this
	// place but must not react yet.
	tick(0.25);
	tap(icon);
	EXPECT_EQ(server().countReceived<StrengthenEquipment>(), 0);

	// After a further half second the same tap counts, which proves that the position was right
	// and the first tap was ignored on purpose.
	tick(0.5);
	tap(icon);
	tick(0.1);
	EXPECT_EQ(server().countReceived<StrengthenEquipment>(), 1);
}

TEST_F(WorkshopTest, IconsAreRedrawnOnlyIfTheirEquipmentChanges)
{
	openTab(EquipTab::TabStrengthen);
	EquipUI::select_strengthen_equip(SWORD);
	// The lambdas look the icons up again each time. The old pointers are only compared and never
	// followed, as their nodes may be gone by then.
	const auto getListIcon = [this] { return findVisibleNode("nodeCell3")->find("nodeIcon")->children()[0]; };
	const auto getSelectedIcon = [this] { return findVisibleNode("nodeStrengthenIcon")->children()[0]; };
	const Node *oldListIcon = getListIcon();
	const Node *oldSelectedIcon = getSelectedIcon();

	// This event updates the badges. Equal pointers afterwards show that the icons weren't built
	// again.
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	EXPECT_EQ(getListIcon(), oldListIcon);
	EXPECT_EQ(getSelectedIcon(), oldSelectedIcon);

	const int step = wornEquipInfo(SWORD).strengthen_step;
	// A single attempt may fail, so the loop taps up to nine times until the step has changed.
	for(int i = 0; i < 9 && wornEquipInfo(SWORD).strengthen_step == step; i++) {
		tap("btnStrengthen");
		tick(0.3);
	}
	EXPECT_NE(getListIcon(), oldListIcon) << "the icon shows the new step";
	EXPECT_EQ(getSelectedIcon(), oldSelectedIcon);
}

TEST_F(WorkshopTest, NoRequestIsSentIfARequirementIsMissing)
{
	openTab(EquipTab::TabStrengthen);
	EquipUI::select_strengthen_equip(SWORD);
	the<RoleController>().getRoleInfo().coin = 0;
	tap("btnStrengthen");
	tick(0.2);
	EXPECT_TRUE(isAlertActive()) << "an alert opens if coins are missing";

	hideAlert();

	// Now there are enough coins, so only the low level can stop the ten steps.
	the<RoleController>().getRoleInfo().coin = 999999;
	the<RoleController>().getRoleInfo().lv = 5;
	tap("btnStrengthenTen");
	EquipUI::select_strengthen_equip(EquipSubtype::eBelt); // an empty slot
	tap("btnStrengthen");
	tick(0.2);
	// The count covers the whole test: missing coins, a level that is too low and an empty slot.
	EXPECT_EQ(server().countReceived<StrengthenEquipment>(), 0);
}

TEST_F(WorkshopTest, RerolledAttributesCanBeSavedEvenIfTheNextRerollFails)
{
	setLatency(0); // With latency, taps right after a reply are ignored. The next test covers that.
	// Six stones pay for one round of five washes and leave one, so the next round has to fail.
	putIntoBag(player(), WASH_STONE, 6);
	openTab(EquipTab::TabXilian);
	const std::string initialButtonText = readLabel("ttfXilian3");
	tap("btnXilian2");
	tick(0.2);
	EXPECT_EQ(readLabel("ttfXilian3"), text("equip.save_wash_tip"));

	// Only 0.2 seconds have passed since the first tap, so this one must neither wash again nor
	// touch the result.
	tap("btnXilian2"); // a second tap
	tick(0.4);
	EXPECT_EQ(server().countReceived<WashEquipment>(), 1);

	tap("btnXilian2"); // fails: only one stone is left for five washes
	tick(0.2);
	EXPECT_EQ(readLabel("ttfXilian3"), text("equip.save_wash_tip")) << "the first result can still be kept";

	tick(0.3);
	// Any other worn piece will do, so slot 3 is taken if slot 2 is empty. The names of the cells
	// are one higher than the slot: slot 2 belongs to `nodeCell3`.
	const int selectedPart = the<EquipController>().get_load_equip_by_cell(2) ? 2 : 3;
	tap(*findVisibleNode("nodeCell" + std::to_string(selectedPart + 1)));
	EXPECT_EQ(alertText(), text("equip.unsave_check_tip"));

	// Cancelling keeps the piece selected and its result unsaved, which the steps below need in
	// order to save it.
	tapAlertButton("btnCancel");

	putIntoBag(player(), WASH_STONE, 6); // for example bought in the shop on top of the workshop
	tick(0.1);
	// One stone was left over, and six more make seven.
	EXPECT_EQ(readLabel("ttfWashStone"), "7");

	tap("btnXilian3");
	// Counted between the two taps, so that a wash caused by the second one would be noticed.
	const int washesBefore = server().countReceived<WashEquipment>();
	tap("btnXilian3"); // A quick second tap. By now this button would wash ten times.
	tick(0.4);
	EXPECT_EQ(server().countReceived<WashEquipment>(), washesBefore);
	EXPECT_EQ(server().countReceived<KeepWashedAttributes>(), 1);
	EXPECT_EQ(readLabel("ttfXilian3"), initialButtonText);

	tap("btnXilian1");
	tick(0.5);
	// The result of the first tap is still unsaved, so another wash first asks whether to discard
	// it. "btnOk" agrees, which sends the one discard request.
	tap("btnXilian1");
	tapAlertButton("btnOk");
	tick(0.2);
	EXPECT_EQ(server().countReceived<DiscardWashedAttributes>(), 1);
	EXPECT_EQ(readLabel("ttfXilian3"), initialButtonText);
}

TEST_F(WorkshopTest, TapRightAfterARerollNeitherSavesNorDiscardsTheResult)
{
	putIntoBag(player(), WASH_STONE, 20);
	openTab(EquipTab::TabXilian);
	// Set after the tab has opened, so that the delay applies to the washes alone.
	setLatency(0.3);
	tap("btnXilian3");
	tick(0.75);
	tap("btnXilian3"); // The reply has just arrived.
	tick(1);
	// While a result is unsaved, this button saves it. The tap came too soon after the reply, so
	// nothing may be saved.
	EXPECT_EQ(server().countReceived<KeepWashedAttributes>(), 0);

	// A second later the player has had time to see the new text, and the same tap saves the
	// result.
	tap("btnXilian3");
	tick(0.75);
	EXPECT_EQ(server().countReceived<KeepWashedAttributes>(), 1);

	// This tap follows the reply to the saving, when the button would wash again. It has to be
	// ignored too, so the count of washes stays at 1.
	tap("btnXilian3");
	tick(1);
	EXPECT_EQ(server().countReceived<WashEquipment>(), 1);
}

TEST_F(WorkshopTest, AttributeRerollCanBeRepeatedIfNoReplyArrives)
{
	putIntoBag(player(), WASH_STONE, 6);
	openTab(EquipTab::TabXilian);
	const std::string washedName = readLabel("ttfWashTitle");
	// The server still counts the message but doesn't answer it, so the client's lock can only end
	// by itself.
	server().ignoreMessage<WashEquipment>();
	tap("btnXilian1");
	tap("btnXilian1");
	tick();
	EXPECT_EQ(server().countReceived<WashEquipment>(), 1);

	// Six seconds are enough for the client to give up waiting, and the next tap sends a second
	// request.
	tick(6);
	tap("btnXilian1");
	tick(6);
	EXPECT_EQ(server().countReceived<WashEquipment>(), 2);

	// No result has arrived, so another piece can be selected without a question.
	EquipUI::select_strengthen_equip(SWORD);
	EXPECT_NE(readLabel("ttfWashTitle"), washedName);
}

TEST_F(WorkshopTest, LeavingWithUnsavedRerolledAttributesNeedsConfirmation)
{
	putIntoBag(player(), WASH_STONE, 6);
	openTab(EquipTab::TabXilian);
	// The order matters: "btnOk" discards the result and leaves the workshop open, which the
	// second round needs. "btnCancel" then closes it without a discard request, so the count below
	// is 1.
	for(const char *alertButton : {"btnOk", "btnCancel"}) {
		tap("btnXilian1");
		tick(0.2);
		tap("btnClose");
		EXPECT_EQ(alertText(), text("equip.unsave_check_tip"));
		tapAlertButton(alertButton);
		tick(0.5);
		// Comparing with a `std::string` compares the characters. Two plain `const char *` would
		// only compare addresses.
		EXPECT_EQ(EquipUI::getBuiltInstance() != nullptr, alertButton == std::string("btnOk"))
			<< "the workshop closes unless the result is discarded";
	}
	EXPECT_EQ(server().countReceived<DiscardWashedAttributes>(), 1);

	openTab(EquipTab::TabXilian);
	// The button offers a wash again instead of saving, so the result from before the closing no
	// longer counts as unsaved.
	EXPECT_EQ(readLabel("ttfXilian1"), text("equip.wash_times_tip", 1));

	tap("btnXilian1");
	tick(0.5);
	server().ignoreMessage<KeepWashedAttributes>(); // The reply is delayed.
	tap("btnXilian3");
	tap("btnClose");
	EXPECT_FALSE(isAlertActive()) << "no question opens, as the result has been saved";
	EXPECT_FALSE(EquipUI::getBuiltInstance());
}

// A piece that has reached its limit is replaced by the next one that has room for three steps.
TEST_F(WorkshopTest, NextEquipmentIsSelectedWhenOneReachesItsLimit)
{
	openTab(EquipTab::TabStrengthen);
	EquipUI::select_strengthen_equip(SWORD);
	const std::string swordName = readLabel("ttfStrengthenTitle");
	// Room for two steps is left, one less than the three that a piece needs to be chosen next.
	// Once the sword has used it up, another piece has to take its place.
	the<RoleController>().getRoleInfo().lv = player().role.ga.lv = wornEquipInfo(SWORD).strengthen_step + 2;
	// Attempts can fail, so the loop ends as soon as the title names another piece, or after nine
	// taps.
	for(int i = 0; i < 9 && readLabel("ttfStrengthenTitle") == swordName; i++) {
		tap("btnStrengthen");
		tick(0.3);
	}
	EXPECT_NE(readLabel("ttfStrengthenTitle"), swordName);
}

TEST_F(WorkshopTest, RemovingEquipmentWithAnUnsavedRerollBlocksNothing)
{
	putIntoBag(player(), WASH_STONE, 6);
	openTab(EquipTab::TabXilian);
	const std::string initialButtonText = readLabel("ttfXilian3"), washedName = readLabel("ttfWashTitle");
	tap("btnXilian1");
	tick(0.2);
	// This is a copy, so setting `num` to 0 doesn't touch the client's item. A number of 0 tells
	// `updateEquipInfo` that the piece is gone.
	DATA_GOODS_BRIEF removedItem = the<EquipController>().getWornItems().begin()->second;
	removedItem.num = 0;
	the<EquipController>().updateEquipInfo(removedItem);
	the<Event>().Trigger(ON_EQUIP_INFO_UPDATE);
	EXPECT_EQ(alertText(), text("equip.unsave_check_tip")) << "a question opens before another piece is selected";

	tapAlertButton("btnOk");
	EXPECT_EQ(readLabel("ttfXilian3"), initialButtonText);

	// The question has been answered, so this selection must go through at once and show the
	// sword's name.
	EquipUI::select_strengthen_equip(SWORD);
	EXPECT_NE(readLabel("ttfWashTitle"), washedName);
	EXPECT_NE(readLabel("ttfWashTitle"), "");
}

TEST_F(WorkshopTest, DisconnectDuringAnAttributeRerollLocksNothing)
{
	putIntoBag(player(), WASH_STONE, 60);
	openTab(EquipTab::TabXilian);
	// The wash never gets its reply, so the request is still open when the connection is lost.
	server().ignoreMessage<WashEquipment>();
	tap("btnXilian1");
	tap("btnXilian1");
	tick(0.1);
	EXPECT_EQ(server().countReceived<WashEquipment>(), 1) << "only one wash runs at a time";

	disconnect();
	the<GameSocket>().connect();
	tick(1); // The player enters the town again, which closes all screens.
	openTab(EquipTab::TabXilian);
	tap("btnXilian1");
	tick(0.2);
	// One request came before the disconnect and one after it. A lock that outlived the connection
	// would keep the count at 1.
	EXPECT_EQ(server().countReceived<WashEquipment>(), 2);
}

TEST_F(WorkshopTest, WholeStacksCanBeDecomposed)
{
	putIntoBag(player(), 81400101, 1);
	putIntoBag(player(), 80310303, 3);
	openTab(EquipTab::TabDecompose);
	tap("btnDecompose");
	EXPECT_EQ(server().countReceived<DecomposeEquipmentBatch>() + server().countReceived<DecomposeEquipmentFragments>(),
			  0)
		<< "no request is sent without a selection";

	tap("btnDecompose2");
	tap("btnDecompose");
	if(isAlertActive())
		tapAlertButton("btnOk"); // a warning that the worn sword needs these fragments
	tick(0.2);
	// The message names each fragment by itself, so three fragments of one kind give three ids.
	EXPECT_EQ(server().lastReceived<DecomposeEquipmentFragments>()->fragment_id.size(), 3u);
	EXPECT_TRUE(wait([] { return isAlertActive(); })) << "an alert lists the gained materials";

	hideAlert();
	tap("btnDecompose1");
	tap("btnDecompose");
	tick(0.2);
	// The one spare piece is sent in a message of its own type, separate from the fragments.
	EXPECT_EQ(server().lastReceived<DecomposeEquipmentBatch>()->equip_id.size(), 1u);
}

TEST_F(WorkshopTest, QualityUpgradeIgnoresSecondTapsAndEmptySlots)
{
	putIntoBag(player(), 80310303, 200);
	putIntoBag(player(), 91220001, 200);
	// Server and client get the same level, so both judge the upgrade alike.
	player().role.ga.lv = the<RoleController>().getRoleInfo().lv = 45;
	openTab(EquipTab::UpgradeQuality);
	EquipUI::select_strengthen_equip(SWORD);
	const int oldGoodsId = the<EquipController>().get_load_equip_by_cell(SWORD)->goods_id;
	const int stepBefore = wornEquipInfo(SWORD).strengthen_step;
	const int64_t coinsBefore = player().role.ga.coin;
	tap("btnUpgradeQuality");
	tick(0.3);
	EXPECT_EQ(player().role.ga.coin, coinsBefore) << "the upgrade costs no coins";
	// The item is looked up again after the reply, as the upgrade gives the slot another goods id.
	// The strengthening has to survive this.
	const DATA_GOODS_BRIEF &upgradedSword = *the<EquipController>().get_load_equip_by_cell(SWORD);
	EXPECT_NE(upgradedSword.goods_id, oldGoodsId);
	EXPECT_EQ(upgradedSword.equip_info->strengthen_step, stepBefore);

	// The button may be missing after the upgrade, and tapping it then would fail the test for the
	// wrong reason.
	if(findVisibleNode("btnUpgradeQuality"))
		tap("btnUpgradeQuality"); // A quick second tap is ignored, since the button now belongs to the new piece.
	const int requests = server().countReceived<UpgradeEquipmentQuality>();
	EXPECT_EQ(requests, 1);

	// The belt slot is empty. Its tap is optional too, since hiding the button is as good as
	// ignoring the tap.
	EquipUI::select_strengthen_equip(EquipSubtype::eBelt);
	if(findVisibleNode("btnUpgradeQuality"))
		tap("btnUpgradeQuality");
	tick(0.2);
	EXPECT_EQ(server().countReceived<UpgradeEquipmentQuality>(), requests) << "no request is sent for an empty slot";
}

// The worn piece's tip also shows beside the tip of its upgrade, and beside tips of the shop on top of the workshop.
TEST_F(WorkshopTest, ButtonsInTheTipOfWornEquipmentLeadToOtherTabs)
{
	openTab(EquipTab::UpgradeQuality);
	EquipUI::select_strengthen_equip(SWORD);
	tap(*findVisibleNode("nodeQualityTarget")->children()[0]);
	tick(0.5);
	tap("equiptips.go_inlay");
	tick(0.5);
	EXPECT_EQ(EquipUI::getCurTab(), EquipTab::TabInlay);

	the<Screens>().show("MallUI");
	tick(1);
	// 81200303 is the hat that the hero wears, so its tip has the buttons that lead to the
	// workshop.
	the<TipsManager>().showUITips(81200303, *findVisibleNode("bg"));
	tick(0.5);
	tap("equiptips.go_stren");
	tick(0.5);
	EXPECT_EQ(EquipUI::getCurTab(), EquipTab::TabStrengthen);
	// The last dialog in the list is the front one. The workshop was open below the shop and has
	// to move above it.
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), EquipUI::getBuiltInstance()->dialog());
}

TEST_F(WorkshopTest, LinkBringsTheOpenWorkshopToTheFront)
{
	openTab(EquipTab::TabStrengthen);
	the<Screens>().show("MallUI");
	tick(0.5);
	ASSERT_TRUE(EquipUI::getBuiltInstance());
	// The workshop is already open on another tab, so the link has to do two things: bring it to
	// the front and change its tab.
	goToFunction(FunctionIDS::StrengthenDecompose);
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), EquipUI::getBuiltInstance()->dialog());
	EXPECT_EQ(EquipUI::getCurTab(), EquipTab::TabDecompose);
}

TEST_F(WorkshopTest, TappedSocketOffersStonesToInlay)
{
	constexpr int JADE = 82140101, BETTER_JADE = 82140201;
	putIntoBag(player(), JADE, 1);
	putIntoBag(player(), BETTER_JADE, 1);
	openTab(EquipTab::TabInlay);
	EquipUI::select_strengthen_equip(SWORD);
	tap(*findVisibleNode("nodeHole1")->children()[0]);
	ASSERT_TRUE(wait([] { return EquipInlayUI::getBuiltInstance(); }));
	tick(0.5);
	// One stone of each level is in the bag, and both fit the hole.
	ASSERT_EQ(findList("nodeStones").get_total_cell(), 2);

	tap("btnInlay"); // The best stone is selected first.
	EXPECT_TRUE(isAlertActive()) << "the player has to confirm the price";

	tapAlertButton("btnOk");
	tick(0.5);
	// The dialog closes by itself after a success, and the client's copy of the sword then has the
	// better stone in its first hole.
	EXPECT_FALSE(EquipInlayUI::getInstance());
	EXPECT_EQ(wornEquipInfo(SWORD).hole_infos[0].base_goods_id, BETTER_JADE);

	EquipUI::select_strengthen_equip(SWORD); // The workshop had selected another piece with an empty hole.
	// The expected number comes from the stone's first attribute in the goods table, so the test
	// still fits if the table's values change.
	EXPECT_EQ(readLabel("ttfHole1"),
			  "攻击+" + std::to_string(the<GoodsCfg>().get_goods_battle_attribute(BETTER_JADE).begin()->second));
}

// With latency, the reply for one hole may arrive while the player is tapping the next one.
TEST_F(WorkshopTest, ReplyForOneSocketDoesNotCancelATapOnTheNext)
{
	constexpr int JADE = 82140101, BETTER_JADE = 82140201;
	putIntoBag(player(), JADE, 20);
	// Fills the holes in the server's data, and `queryInfo` then brings them to the client. The
	// first two holes thus have a stone before the tab opens.
	for(auto &hole : player().data<Wardrobe>().wornItemAt(SWORD)->equip_info->hole_infos)
		hole.base_goods_id = JADE;
	the<EquipController>().queryInfo();
	tick(0.2);
	openTab(EquipTab::TabInlay);
	EquipUI::select_strengthen_equip(SWORD);
	// Sends the request for hole 1 directly, so that its reply is still on the way when the touch
	// on hole 2 begins.
	the<EquipController>().upgradeInlaidJade(SWORD, 1);
	const Vec2 nextHolePosition = findVisibleNode("nodeHole2")->localToWorld({});
	the<Input>().touchBegan(1, nextHolePosition);
	// The reply arrives while the finger is down, and the tab shows the new stone. If that
	// replaced the touched node, the tap would be lost.
	tick(0.1);
	EXPECT_EQ(wornEquipInfo(SWORD).hole_infos[0].base_goods_id, BETTER_JADE);

	// The touch ends where it began, with the same id, so it counts as a tap. The tip that opens
	// proves that it survived the update.
	the<Input>().touchEnded(1, nextHolePosition);
	tick(0.1);
	EXPECT_TRUE(the<TipsManager>().currentPanel());
}

TEST_F(WorkshopTest, AllJadeCanBeComposedAtOnceForGold)
{
	constexpr int JADE = 82010101, BETTER_JADE = 82010201;
	putIntoBag(player(), JADE, 3);
	tick(0.2);
	// Counts in the server's bag, while the gold is read from the client. Together they show that
	// the change was made and reported back.
	const auto countInBag = [this](int stone) { return player().data<Bag>().count(stone); };
	const int betterJadeBefore = countInBag(BETTER_JADE), goldBefore = the<RoleController>().get_gold();
	openTab(EquipTab::TabInlay);
	tap("btnComposeAllJade");
	tick(0.5);
	EXPECT_NE(alertText().find("元宝"), std::string::npos);

	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_LT(countInBag(JADE), 3);
	EXPECT_NE(countInBag(BETTER_JADE), betterJadeBefore);
	EXPECT_LT(the<RoleController>().get_gold(), goldBefore);
}

TEST_F(WorkshopTest, ComposingAllJadeCountsEachStoneForTheEvent)
{
	constexpr int JADE = 82010101;
	the<ActivityCalendar>().allOpen = true;
	// The bag is emptied so that other stones can't add to the counted progress.
	player().data<Bag>().goods.clear();
	putIntoBag(player(), JADE, 9); // becomes three stones of level 2, and then one of level 3
	the<GameSocket>().send(ComposeAllJadeStones{});
	tick(0.2);
	std::map<int, int> progressByLevel;
	const auto values = makeActivityInfo(player(), ActivityKind::jade)->value;
	// The values are pairs of level and progress: {2, 3, 3, 1} means three stones of level 2 and
	// one of level 3. The condition `i + 1` skips a last value without a partner, and also handles
	// an empty list without an underflow.
	for(size_t i = 0; i + 1 < values.size(); i += 2)
		progressByLevel[values[i]] = values[i + 1];
	EXPECT_EQ(progressByLevel[2], 3);
	EXPECT_EQ(progressByLevel[3], 1);
}

TEST_F(WorkshopTest, MaterialsFromTheBagCanBeComposed)
{
	constexpr int JADE = 82140101;
	putIntoBag(player(), JADE, 7);
	tick(0.1);
	openTab(EquipTab::TabCompose);
	EXPECT_EQ(readLabel("ttfComposeNum"), "");

	the<PackController>().prepare_for_compose(the<PackController>().get_good_info_by_base_good_id(JADE));
	// Seven stones at three each allow two compositions, so the price for all is twice the single
	// price.
	EXPECT_EQ(readLabel("ttfComposeNum"), "7/3");
	EXPECT_EQ(std::stoi(readLabel("ttfComposeAllPrice")), 2 * std::stoi(readLabel("ttfComposePrice")));

	tap("btnCompose");
	tick(0.3);
	hideAlert();
	// One composition took three of the seven.
	EXPECT_EQ(readLabel("ttfComposeNum"), "4/3");

	putIntoBag(player(), JADE, 1); // The update of the bag may arrive after the reply.
	tick(0.1);
	// The label has to follow the bag by itself, without the stone being chosen again.
	EXPECT_EQ(readLabel("ttfComposeNum"), "5/3");

	tap("btnComposeAll");
	tick(0.3);
	// Five stones allow one more composition and leave two. With the one from before, there are
	// two better stones.
	EXPECT_EQ(the<PackController>().get_good_num_by_base_good_id(82140201), 2);
}

TEST_F(WorkshopTest, TutorialPointsAtControlsOnlyIfATapWouldHelp)
{
	openTab(EquipTab::TabStrengthen);
	const auto isTargetFound = [](const char *target) {
		return EquipUI::getBuiltInstance()->findTutorialTarget(target) != nullptr;
	};
	EXPECT_TRUE(isTargetFound("coat") && isTargetFound("shoes"));
	// The bag has no jade yet and the inlay tab is closed, so pointing at a hole would lead
	// nowhere.
	for(const char *target : {"ready", "coatForJade", "hole"})
		EXPECT_FALSE(isTargetFound(target)) << target;

	putIntoBag(player(), 82140101, 1);
	tick(0.2);
	tap("btnTabInlay");
	EquipUI::select_strengthen_equip(SWORD);
	// The same targets are found now that a stone is in the bag, the inlay tab is open and the
	// sword is selected.
	EXPECT_TRUE(isTargetFound("coatForJade") && isTargetFound("hole"));
}
