/*
 * Plays the purchase of stamina, the panel with its recovery times and the rename dialog against a
 * test server, then checks labels, received requests and role data. BuyPsUI::showDlg opens the
 * purchase dialog when called without a position and the recovery panel when given one. Tests
 * script the server's replies where they need fixed numbers, and let time pass after showDlg so
 * that a reply can reach the dialog before its labels are read.
 */
#include "GameTest.h"
#include "Shown.h"
#include "TextsIn.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "engine/Input.h"
#include "features/pack/ChangeNameUI.h"
#include "features/role/BuyPsUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_15.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"

namespace {
const DATA_GOODS_BRIEF PLAYER_CARD{.id = ObjId(9), .goods_id = CHANGE_PLAYER_NAME_BASE_GOODS_ID};
const Shown rename([] { ChangeNameUI::showDlg(PLAYER_CARD); });
const Shown checkStamina([] { BuyPsUI::showDlg(Vec2{100, 100}); });

// Tests both dialogs in a window that enlarges them.
class StaminaAndNamePictureTest : public GamePictureTest {
protected:
	StaminaAndNamePictureTest() : GamePictureTest({}, {1024, 768}) { enterGame(); }
	void enterName(const std::string &name)
	{
		// The tap gives the box the focus, because typeText sends its characters to Input and not
		// to a particular box. Clearing the box matters when a refused name is still in it.
		tap("edtBg");
		ChangeNameUI::getInstance()->node<EditBox>("edtBg").setText("");
		the<Input>().typeText(name);
		tick();
		tap("btnOk");
		tick(0.3);
	}
};
}

TEST_F(StaminaAndNamePictureTest, StaminaIsBoughtUntilTheDailyLimit)
{
	// The gold is set in the server's data of the player and has to cover three purchases.
	server().onlinePlayers()[0]->role.ga.gold = 1000;
	for(int purchasesLeft : {3, 2, 1}) {
		BuyPsUI::showDlg();
		ASSERT_TRUE(wait([] { return BuyPsUI::getBuiltInstance(); }));
		tick(0.5);
		EXPECT_EQ(readLabel("ttfRemainTimes"), std::to_string(purchasesLeft));

		if(purchasesLeft == 3)
			savePicture("buy_stamina");
		tap("btnBuy");
		EXPECT_TRUE(wait([] { return !BuyPsUI::getInstance(); })) << "the dialog closes after a purchase";
		tick(0.5);
	}

	BuyPsUI::showDlg();
	tick(0.5);
	tap("btnBuy");
	tick(0.3);
	EXPECT_TRUE(BuyPsUI::getInstance()) << "the dialog stays open after a refusal";
}

TEST_F(StaminaAndNamePictureTest, ShowingTheDialogAgainUpdatesTheCount)
{
	BuyPsUI::showDlg();
	tick(0.5);
	EXPECT_EQ(readLabel("ttfRemainTimes"), "3");
	// From here the server reports 1 instead of 3. The dialog is still open, so the label changes
	// only if the second showDlg leads to a new request and its reply is shown.
	server().answer<RequestStaminaTerms>(
		[](Player &, const RequestStaminaTerms &) { return StaminaTerms{.remain_times = 1}; });
	BuyPsUI::showDlg();
	tick(0.5);
	EXPECT_EQ(readLabel("ttfRemainTimes"), "1");
}

TEST_F(StaminaAndNamePictureTest, DialogOpensAgainAfterALateAnswer)
{
	BuyPsUI::showDlg();
	BuyPsUI::closeDlgWithAnimate(); // there is nothing to close yet
	tick(0.5);
	BuyPsUI::closeDlg();
	tick(0.5);
	EXPECT_FALSE(BuyPsUI::getInstance());

	// This reply to a purchase arrives while no dialog is open. It must not hinder the next
	// opening.
	server().onlinePlayers()[0]->push(StaminaBought{});
	tick(0.5);
	BuyPsUI::showDlg();
	tick(0.5);
	EXPECT_TRUE(BuyPsUI::getBuiltInstance());
}

TEST_F(StaminaAndNamePictureTest, StaminaPanelCountsDownToTheNextRecovery)
{
	auto &role = the<RoleController>().getRoleInfo();
	role.ps = 10;
	role.ps_lim = 100;
	// One purchase made and two left give the label "1/3".
	server().answer<RequestStaminaTerms>([](Player &, const RequestStaminaTerms &) {
		return StaminaTerms{
			.bought_times = 1, .remain_times = 2, .next_recovery_left_time = 1, .recover_all_left_time = 4000};
	});
	BuyPsUI::showDlg(Vec2{100, 740});
	tick(0.5);
	// The panel hangs 100 below the tap, 740 - 100 = 640, and its x is pushed from 100 to 400 to
	// keep clear of the left edge.
	EXPECT_NEAR(findVisibleNode("nodeCheck")->localToWorld({}).distance({400, 640}), 0, 0.1);
	EXPECT_EQ(readLabel("labelPurchasedTime"), "1/3");
	EXPECT_EQ(readLabel("labelNextRecoverTime"), "00:01");

	savePicture("check_stamina");
	tick(2);
	EXPECT_EQ(readLabel("labelNextRecoverTime"), "05:59"); // the countdown to the next point has started again
	// 4000 s less 2 s are 3998 s, which is 1 h, 6 min and 38 s.
	EXPECT_EQ(readLabel("labelAllRecoverTime"), "01:06:38");

	BuyPsUI::closeDlgWithAnimate();
	// Asking for the purchase dialog while the panel is still closing leaves no dialog behind.
	BuyPsUI::showDlg();
	tick(1);
	EXPECT_FALSE(BuyPsUI::getInstance());

	BuyPsUI::showDlg(Vec2{100, 600});
	ASSERT_TRUE(BuyPsUI::getInstance());
	tap(Vec2{10, 10}); // a tap anywhere closes the panel
	EXPECT_FALSE(BuyPsUI::getInstance());
}

TEST_F(StaminaAndNamePictureTest, NameIsCheckedByTheClientThenByTheServer)
{
	auto &bag = server().onlinePlayers()[0]->data<Bag>();
	putIntoBag(*server().onlinePlayers()[0], PLAYER_CARD.goods_id, 1);
	ChangeNameUI::showDlg(PLAYER_CARD);
	tick(0.5);
	savePicture("rename");
	// Blanks alone and a name of seven characters are both stopped by the client, so the server
	// has received nothing yet.
	enterName("  ");
	enterName("七个字的名字呀");
	EXPECT_EQ(server().countReceived<ChangeOwnName>(), 0);

	enterName("灯影"); // the hero's current name counts as taken
	EXPECT_EQ(server().countReceived<ChangeOwnName>(), 1);
	EXPECT_TRUE(ChangeNameUI::getInstance());

	// Six characters are allowed, and the spaces around them are removed before the name is used.
	enterName(" 六个字的名字 ");
	EXPECT_FALSE(ChangeNameUI::getInstance());
	EXPECT_EQ(the<RoleController>().get_name(), "六个字的名字");
	EXPECT_EQ(the<Game>().getMainRole()->getName(), "六个字的名字");
	EXPECT_EQ(bag.count(PLAYER_CARD.goods_id), 0);

	// This player leads a guild and renames it.
	server().answer<ChangeGuildName>([](Player &, const ChangeGuildName &request) {
		return GuildNameChanged{0, request.name};
	});
	// The kind of card decides which request the same dialog sends. The hero's own name must stay
	// as it was.
	ChangeNameUI::showDlg(DATA_GOODS_BRIEF{.id = ObjId(9), .goods_id = CHANGE_GUILD_NAME_BASE_GOODS_ID});
	tick(0.5);
	EXPECT_EQ(readLabel("ttfTitle"), text("change_name.change_guild_name_card"));

	enterName("灯社");
	EXPECT_EQ(server().lastReceived<ChangeGuildName>()->name, "灯社");
	EXPECT_FALSE(ChangeNameUI::getInstance());
	EXPECT_EQ(the<RoleController>().get_name(), "六个字的名字");
}

TEST_F(StaminaAndNamePictureTest, NewNameShowsAfterAReconnectDuringTheRename)
{
	putIntoBag(*server().onlinePlayers()[0], PLAYER_CARD.goods_id, 1);
	// The server stores the name but drops the line instead of replying, so the client can learn
	// the name only from the data it gets after reconnecting.
	server().answer<ChangeOwnName>([](Player &player, const ChangeOwnName &request) {
		player.role.ga.name = request.name;
		player.line->disconnect();
	});
	ChangeNameUI::showDlg(PLAYER_CARD);
	tick(0.5);
	enterName("夜行人");
	hideAlert();
	the<GameSocket>().connect();
	tick(2);
	EXPECT_EQ(the<RoleController>().get_name(), "夜行人");
	EXPECT_EQ(the<Game>().getMainRole()->getName(), "夜行人");
	EXPECT_EQ(collectTexts(*findVisibleNode("ttfName")), "夜行人") << "the town shows the new name";
}

TEST(CheckPanel, PanelKeepsADistanceFromTheScreenEdges)
{
	// On a screen of 960 by 640, x stays within 400 to 560, and y is the tapped y less 100, kept
	// within 200 to 540. The tap at {900, 100} would give y = 0 and is raised to 200.
	struct {
		Vec2 tapped, expected;
	} const cases[] = {{{100, 500}, {400, 400}}, {{900, 100}, {560, 200}}, {{480, 900}, {480, 540}}};
	for(auto &testCase : cases)
		EXPECT_EQ(getRecoveryPanelPosition(testCase.tapped, {960, 640}), testCase.expected);
}
