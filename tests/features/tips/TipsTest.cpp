/*
 * Checks where tips are placed, which buttons they offer, when they close, and which screens and
 * server messages their buttons lead to. The fixture enters the game at level 60 with no features
 * unlocked and builds made-up items and player cards. getTipButtons opens a tip and lists its
 * buttons as one string, while tapButton presses one by its full name. The unlocked features live
 * in the shared RoleController, so a test that needs some sets them before it opens a tip.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "app/GameMgr.h"
#include "config/tables/GoodsCfg.h"
#include "engine/Controls.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/role/RoleController.h"
#include "features/tips/TipGoods.h"
#include "gameserver/Wardrobe.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"
#include "ui/UIMgr.h"

namespace {
constexpr int OLD_HAT = 81200101, JADE = 82090101, HAY = 88050001, SACRED_ORE = 89030102;
constexpr int UNIVERSAL_FRAGMENT = 91220001; // a fragment that fits any equipment
constexpr int RENAME_CARD = 91240001, DRAW_TOKEN = 91280001, SPIRIT = 87010001;
using enum TipItem::Where;

class TipsTest : public GameTest {
protected:
	TipsTest()
	{
		enterGame();
		// With nothing unlocked at the start, a button that needs a feature can appear only after
		// a test has unlocked it.
		setOpenFunctions({});
		the<RoleController>().getRoleInfo().lv = 60;
	}
	static void setOpenFunctions(std::vector<int16_t> functions) { the<RoleController>().setOpenFunctions(functions); }
	// The item has an object id and a place, unlike a bare goods id that converts to a TipItem.
	// The difference shows in the buttons: makeTipItem(BUNS, 5) offers use and use_all, plain BUNS
	// none.
	static TipItem makeTipItem(int goodsId, int16_t num = 1, TipItem::Where where = inBag)
	{
		return {DATA_GOODS_BRIEF{.id = ObjId(9), .goods_id = goodsId, .num = num}, where};
	}
	// The object id is a parameter so that a worn piece and one in the bag can be told apart in
	// the messages to the server, as with 3 and 9 in the test of inherited strengthening.
	static DATA_GOODS_BRIEF makeEquipment(int goodsId, int strengthenStep, uint64_t id = 9)
	{
		DATA_GOODS_BRIEF item{.id = ObjId(id), .goods_id = goodsId, .num = 1, .equip_info = newEquipInfo(goodsId)};
		item.cell = get_equip_cell_by_id(goodsId);
		item.equip_info->strengthen_step = strengthenStep;
		return item;
	}
	static PlayerCard makePlayerCard(ObjId id, bool isRankMode = false)
	{
		PlayerCard card;
		card.player_id = id;
		card.isRankMode = isRankMode;
		return card;
	}
	// Opens a tip and returns the names of its buttons, without the part before the dot.
	static std::string getTipButtons(TipsType::Value kind, const TipData &content)
	{
		std::string names;
		// It is a std::function because the lambda has to call itself by name.
		const std::function<void(Node &)> addButtonNames = [&](Node &node) {
			// A node is visited before its children, so the names come in the order of the tree,
			// separated by single spaces. "equiptips.load_equip" gives "load_equip"; a name
			// without a dot stays whole, since npos + 1 wraps round to 0.
			if(dynamic_cast<MenuItem *>(&node))
				names += (names.empty() ? "" : " ") + node.name.substr(node.name.find('.') + 1);
			for(Node *child : node.children())
				addButtonNames(*child);
		};
		// If no tip opens, the result is the empty string, the same as for a tip without buttons.
		if(Node *tip = the<TipsManager>().showTips(kind, content))
			addButtonNames(*tip);
		return names;
	}
	// Goes by any visible node of this name, so a test must not have another window open that
	// contains one.
	bool isTipOpen() { return findVisibleNode("sprBg"); }
	// Takes the full name, with the part before the dot that getTipButtons cuts off. The assertion
	// comes before the tap so that a missing button is reported by its name.
	void tapButton(const std::string &name)
	{
		ASSERT_TRUE(findVisibleNode(name)) << name;
		tap(name);
		tick(0.1);
	}
};
}

TEST(TipPlaceTest, TipOpensOnTheSideWithEnoughRoom)
{
	const Size tip{300, 200}, screen{1000, 640};
	const struct {
		Rect anchor;
		// The tip's expected lower left corner; y grows upwards. In the first case x = 100 + 80 =
		// 180 and y = 300 + 80 - 200 = 180. In the second, 880 + 300 would exceed 1000, so x = 800
		// - 300 = 500. In the third the top, 680, lies above 640, so y = 600 - 200 = 400. In the
		// fourth, 130 - 200 is negative and becomes 0.
		Vec2 corner;
	} cases[] = {
		{{100, 300, 80, 80}, {180, 180}}, // at the right, level with the top
		{{800, 300, 80, 80}, {500, 180}}, // at the left
		{{100, 600, 80, 80}, {180, 400}}, // the anchor's top is out of sight: level with its bottom
		{{100, 50, 80, 80}, {180, 0}}, // never below the edge of the screen
		{{200, 300, 780, 80}, {0, 180}}, // an anchor without room on either side: at the edge of the screen
	};
	for(auto &[anchor, corner] : cases) {
		const Rect tipArea = placeBesideAnchor(anchor, tip, screen);
		EXPECT_EQ(tipArea.x, corner.x);
		EXPECT_EQ(tipArea.y, corner.y);
	}
}

TEST_F(TipsTest, AlertClosesTheOpenTip)
{
	the<TipsManager>().showTips(TipsType::eGoodsGeneral, TipItem(BUNS));
	showAlert(AlertOK{.content = "?"});
	EXPECT_FALSE(isTipOpen());
}

TEST_F(TipsTest, ButtonsDependOnTheItemAndTheUnlockedFeatures)
{
	using namespace FunctionIDS;
	const struct {
		TipsType::Value kind;
		// Its place matters as much as its type: the hat offers load_equip in the bag and
		// unload_equip when worn, but nothing when it belongs to others, even with Strengthen
		// unlocked.
		TipItem item;
		std::vector<int16_t> openFunctions;
		// The whole string is compared, so an additional button or a different order fails as
		// well.
		const char *buttons;
	} cases[] = {
		{TipsType::eGoodsGeneral, makeTipItem(BUNS, 5), {}, "use use_all"},
		{TipsType::eGoodsGeneral, BUNS, {}, ""},
		{TipsType::eGoodsGeneral, makeTipItem(RENAME_CARD, 3), {}, "use"},
		{TipsType::eGoodsGeneral, makeTipItem(SPIRIT, 3), {}, ""},
		{TipsType::eGoodsGeneral, makeTipItem(SPIRIT, 3), {General}, "use"},
		{TipsType::eGoodsGeneral, DRAW_TOKEN, {}, "draw"},
		{TipsType::eMaterial, makeTipItem(HAY), {}, "sell material_train"},
		{TipsType::eMaterial, HAY, {}, ""},
		{TipsType::eMaterial, SACRED_ORE, {}, "material_details"},
		{TipsType::eMaterial, makeTipItem(FRAGMENT), {}, "sell"},
		{TipsType::eMaterial, makeTipItem(FRAGMENT), {StrengthenDecompose}, "sell decompose_equip"},
		{TipsType::eMaterial, makeTipItem(UNIVERSAL_FRAGMENT), {StrengthenDecompose}, "decompose_equip"},
		{TipsType::eStone, makeTipItem(JADE, 2), {}, "sell compose inlay"},
		{TipsType::eStone, TipItem::createInlaidStone(JADE, 2, 1), {}, "inlay unload"},
		{TipsType::eStone, JADE, {}, "inlay"},
		{TipsType::eEquip, {makeEquipment(HAT, 0), inBag}, {}, "load_equip"},
		{TipsType::eEquip, {makeEquipment(HAT, 0), inBag}, {StrengthenDecompose}, "decompose_equip load_equip"},
		{TipsType::eEquip, {makeEquipment(HAT, 0), worn}, {}, "go_wash unload_equip"},
		{TipsType::eEquip,
		 {makeEquipment(HAT, 0), worn},
		 {Strengthen, StrengthenInlay},
		 "go_stren go_inlay go_wash unload_equip"},
		{TipsType::eEquip, {makeEquipment(HAT, 0), others}, {Strengthen}, ""},
		{TipsType::eMountEquip, {makeEquipment(86100102, 0), worn}, {Strengthen}, "go_stren unload_equip"},
	};
	for(auto &testCase : cases) {
		// Replaces the features of the previous case instead of adding to them, so the cases don't
		// depend on their order.
		setOpenFunctions(testCase.openFunctions);
		EXPECT_EQ(getTipButtons(testCase.kind, testCase.item), testCase.buttons)
			<< testCase.kind << " " << testCase.item.goods_id;
	}

	// The player's own card can only be viewed. For somebody else, the rank mode leaves out chat,
	// compare and spar. The features of the last case above are still unlocked here.
	EXPECT_EQ(getTipButtons(TipsType::eFriend, makePlayerCard(the<RoleController>().getRoleID())), "view");
	EXPECT_EQ(getTipButtons(TipsType::eFriend, makePlayerCard(ObjId(5), true)), "add_friend view");
	EXPECT_EQ(getTipButtons(TipsType::eFriend, makePlayerCard(ObjId(5))), "add_friend chat view compare spar");
}

TEST_F(TipsTest, TipClosesOnATouchOutsideItsButtons)
{
	auto &tips = the<TipsManager>();
	// This tip must be open when the unknown kind is requested, or the check that it gets closed
	// would prove nothing.
	tips.showTips(TipsType::eGoodsGeneral, makeTipItem(BUNS, 5));
	EXPECT_FALSE(tips.showTips(TipsType::Value(99), BUNS)) << "an unknown kind of tip doesn't open";
	EXPECT_FALSE(isTipOpen()) << "the previous tip is closed anyway";

	tips.showTips(TipsType::eMaterial, makeTipItem(HAY));
	tapButton("Tips.material_train");
	EXPECT_TRUE(isTipOpen()) << "the tip stays open if the mounts aren't unlocked yet";

	// A point in the corner of the screen, away from the tip's buttons.
	tap(Vec2{5, 5});
	EXPECT_FALSE(isTipOpen());

	tips.showTips(TipsType::eStone, makeTipItem(JADE));
	tapButton("stoneTips.inlay");
	EXPECT_FALSE(isTipOpen()) << "jade tips close after any button";
}

TEST_F(TipsTest, ButtonsLeadToOtherFeatures)
{
	const struct {
		TipsType::Value kind;
		// TipData can hold an item as well as a player card, so one table serves all the links.
		TipData content;
		const char *button, *screen;
	} links[] = {
		{TipsType::eStone, makeTipItem(JADE, 3), "stoneTips.compose", "ComposeUI"},
		{TipsType::eStone, makeTipItem(JADE, 3), "stoneTips.inlay", "EquipUI"},
		{TipsType::eEquip, TipItem(makeEquipment(HAT, 0), worn), "equiptips.go_stren", "EquipUI"},
		{TipsType::eMaterial, makeTipItem(HAY), "Tips.material_train", "ZuoqiUI"},
		{TipsType::eMaterial, makeTipItem(SACRED_ORE), "Tips.material_details", "SacredWeaponDetail"},
		{TipsType::eFriend, makePlayerCard(ObjId(5)), "playerTips.compare", "StrengthCompareUI"},
		{TipsType::eFriend, makePlayerCard(ObjId(5)), "playerTips.chat", "FriendPrivateChat"},
	};
	for(auto &link : links) {
		using namespace FunctionIDS;
		setOpenFunctions({Strengthen, StrengthenCompose, StrengthenInlay, Mount, SacredWeapon});
		the<TipsManager>().showTips(link.kind, link.content);
		tapButton(link.button);
		EXPECT_TRUE(the<Screens>().findScreen(link.screen)) << link.button;
		tick(1);
		// EquipUI is expected by two links. Without closing everything in between, the second
		// could find the screen that the first one opened.
		the<UIMgr>().closeAllDlg();
		tick(1);
	}
}

TEST_F(TipsTest, TypeOfItemDecidesWhichTipOpens)
{
	const auto icon = createGoodIcon(BUNS);
	the<Theatre>().stage()->add(icon);
	// showUITips isn't told the kind of tip, so it has to derive it from the item. A reward that
	// contains the hat must open the same kind of tip as the hat itself.
	const struct {
		TipItem item;
		const char *expectedNode; // exists only in this kind of tip
	} cases[] = {{HAT, "nodeStoneInfo"},
				 {RewardItem(RewardType::eGoods, 1, HAT), "nodeStoneInfo"},
				 {HAY, "ttfSource"},
				 {RewardItem(RewardType::eCoin, 100), "ttfMoreDesc"}};
	for(auto &testCase : cases) {
		the<TipsManager>().showUITips(testCase.item, *icon);
		EXPECT_TRUE(findVisibleNode(testCase.expectedNode)) << testCase.expectedNode;
	}
}

TEST_F(TipsTest, CustomTipIsPlacedByTheBoundsOfItsChildren)
{
	const auto icon = createGoodIcon(BUNS);
	icon->setPosition(100, 300);
	the<Theatre>().stage()->add(icon);
	const auto hint = std::make_shared<Node>();
	// The fill reaches from (-200, -50) to (200, 50), so the parent's origin is in its middle. The
	// parent gets no size of its own, so only the bounds of its child can give the right place.
	hint->addNew<Fill>(Size{400, 100}, Rgb{}).setPosition(-200, -50);
	hint->name = "hint";
	the<TipsManager>().showTips(TipsType::eCustom, hint, *icon);
	const Vec2 corner = findVisibleNode("hint")->localToWorld({-200, -50});
	// The icon's right and upper edges lie 40 beyond its position, at 140 and 340. The hint starts
	// at the right edge, and its top is level with the upper one: at a scale of 1 its corner would
	// be at y = 240.
	EXPECT_NEAR(corner.x, 140, 1);
	EXPECT_NEAR(corner.y, 340 - 100 * the<GameMgr>().getScaleFactor(), 1);

	the<TipsManager>().hideTips();
	EXPECT_FALSE(findVisibleNode("hint"));
}

TEST_F(TipsTest, BetterEquipmentIsComparedAndCanInheritStrengthening)
{
	auto &tips = the<TipsManager>();
	// The worn hat has the object id 3 and five steps of strengthening, the new one below the id 9
	// and none.
	the<EquipController>().updateEquipInfo(makeEquipment(OLD_HAT, 5, 3));
	EXPECT_EQ(getTipButtons(TipsType::eEquip, makeEquipment(HAT, 0)), "load_equip go_wash unload_equip")
		<< "the tip of the worn hat has buttons, too";

	tapButton("equiptips.load_equip");
	EXPECT_FALSE(isTipOpen());

	// Putting on the new hat first asks whether it should take over the strengthening. Confirming
	// sends a transfer from the worn hat to the new one.
	tapAlertButton("btnOk");
	tick(0.1);
	// Must be an assertion that ends the test, as the next lines read the message through the
	// pointer.
	ASSERT_TRUE(server().lastReceived<TransferEquipmentUpgrades>());
	EXPECT_EQ(server().lastReceived<TransferEquipmentUpgrades>()->equip_id1, ObjId(3));
	EXPECT_EQ(server().lastReceived<TransferEquipmentUpgrades>()->equip_id2, ObjId(9));

	// Now the worn hat has no strengthening to pass on, so the same button asks nothing and sends
	// EquipItem directly.
	the<EquipController>().updateEquipInfo(makeEquipment(OLD_HAT, 0, 3));
	tips.showTips(TipsType::eEquip, makeEquipment(HAT, 0));
	tapButton("equiptips.load_equip");
	EXPECT_EQ(alertText(), "");

	tick(0.1);
	EXPECT_EQ(server().lastReceived<EquipItem>()->equip_id, ObjId(9));
}

TEST_F(TipsTest, MaterialsFromDismantlingFitInTheirFrame)
{
	DATA_GOODS_BRIEF best = makeEquipment(81310606, 24);
	best.equip_info->decompose_coin = 94370;
	the<TipsManager>().showTips(TipsType::eEquip, best);
	// The materials are laid out in a row, so if the last one ends inside the frame, the others do
	// too.
	const Node &lastMaterial = *findVisibleNode("nodeDecomposeTargetGood")->children().back();
	// Both rectangles are compared in world coordinates, as the nodes may have different parents.
	// The added 1 tolerates rounding.
	EXPECT_LT(getNodeWorldSpaceRect(lastMaterial).right(),
			  getNodeWorldSpaceRect(*findVisibleNode("nodeBAInfo")).right() + 1);
}

TEST_F(TipsTest, EveryItemHasAnIconAndATipThatFits)
{
	// Goes through the whole table, so a new row of goods is checked without a change to this
	// test.
	for(auto &[id, goods] : the<GoodsCfg>().all()) {
		the<TipsManager>().showUITips(id, *the<Theatre>().stage());
		EXPECT_TRUE(the<Frames>().find(std::to_string(goods.icon) + ".png")) << id;
		const Node *tip = findVisibleNode("sprBg");
		// A missing tip ends the test here, because its size is read next. A missing icon is only
		// noted, and the loop continues.
		ASSERT_TRUE(tip) << id;
		EXPECT_LT(tip->size().height, 640) << id;
	}
}
