/*
 * Opens tips for goods, players, skills and currencies with made-up content and saves pictures of
 * them. The Shown objects at the top each wrap a callback without parameters that opens one tip or
 * dialog. The fixture's tests build their own goods and mostly pass them through showAndPicture,
 * which opens the tip, lets some time pass and saves the picture. The last two tests use touches
 * instead: one puts on a hat from its tip, the other holds a finger on an attribute.
 */
#include "GameTest.h"
#include "Shown.h"
#include "config/tables/SkillCfg.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/equip/MaterialOutPutUI.h"
#include "features/friend/PlayerTips.h"
#include "features/pack/PackUI.h"
#include "features/role/CharacterUI.h"
#include "features/role/RoleController.h"
#include "features/tips/Tip.h"
#include "features/tips/TipGoods.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "gameserver/Wardrobe.h"
#include "net/messages/pt_12.h"
#include "ui/TipsManager.h"

namespace {
const Shown whereToGet([] { MaterialOutPutUI::showDlg(80310303); });

// Kind and goods id are template arguments, so each instantiation is a plain function without
// parameters, which Shown takes just like the lambdas below.
template <TipsType::Value kind, int goodsId> void showGoods()
{
	the<TipsManager>().showTips(kind, DATA_GOODS_BRIEF{.id = ObjId(1), .goods_id = goodsId, .num = 2});
}
const Shown goods(showGoods<TipsType::eGoodsGeneral, 85100401>);
const Shown about(showGoods<TipsType::about, 85100401>);
const Shown material(showGoods<TipsType::eMaterial, 88050001>);
const Shown stone(showGoods<TipsType::eStone, 82090101>);
const Shown equip(showGoods<TipsType::eEquip, 81200202>);
const Shown mountEquip(showGoods<TipsType::eMountEquip, 86100102>);
const Shown currency([] { the<TipsManager>().showTips(TipsType::eCurrencyExp, RewardItem(RewardType::eCoin, 5)); });
const Shown mountSkill([] { the<TipsManager>().showTips(TipsType::eMountSkill, TipMountSkill{"踏雪", "跑得更快"}); });
const Shown trial([] {
	the<TipsManager>().showTips(TipsType::eTrailBarrier, TipTrialBarrier{"灯下", "铜钱", "周一"});
});
const Shown player([] { showPlayerActions(DATA_SCENE_USER{.player_id = ObjId(7)}); });
const Shown skill([] {
	the<TipsManager>().showTips(TipsType::eSkill, TipSkill{.skill = the<SkillCfg>().get(30901), .isLoaded = true});
});
const Shown weaponStone([] {
	the<TipsManager>().showTips(TipsType::eWeaponStoneUpgrade, TipWeaponStone{{.goods_id = 86010101, .lv = 1}});
});

constexpr int CLOTH = 81310404, BETTER_CLOTH = 81310505;
constexpr int BETTER_JADE = 82090201, CHEST = 85010002, FODDER = 88050001;

class TipsPictureTest : public GamePictureTest {
protected:
	TipsPictureTest()
	{
		enterGame();
		the<RoleController>().getRoleInfo().lv = 60;
		// The buttons of a tip depend on the unlocked features, so the pictures need a fixed set
		// before the first tip opens.
		the<RoleController>().setOpenFunctions({2003, 2004, 2007, 2043, 2044, 2045, 2046, 2058});
	}
	// The object id equals the goods id, so two different pieces in one test also differ in their
	// object ids. equip_info is a pointer that newEquipInfo fills, so it has to be set before the
	// strengthening step is written through it.
	static DATA_GOODS_BRIEF makeEquipment(int goodsId, int strengthenStep)
	{
		DATA_GOODS_BRIEF item{.id = ObjId(goodsId), .goods_id = goodsId, .num = 1, .equip_info = newEquipInfo(goodsId)};
		item.cell = get_equip_cell_by_id(goodsId);
		item.equip_info->strengthen_step = strengthenStep;
		return item;
	}
	static DATA_GOODS_BRIEF makeGoods(int goodsId, int16_t num)
	{
		return {.id = ObjId(goodsId), .goods_id = goodsId, .num = num};
	}
	// Searches depth-first below the given node, by default the whole stage, and returns the first
	// node of type T or null. The starting node itself isn't tested.
	template <class T> static T *findNode(Node &in = *the<Theatre>().stage())
	{
		// The cast is repeated because the conditional yields its result when it isn't null;
		// otherwise the search goes on below this child.
		for(Node *child : in.children())
			if(auto *found = dynamic_cast<T *>(child) ? dynamic_cast<T *>(child) : findNode<T>(*child))
				return found;
		return nullptr;
	}
	void showAndPicture(TipsType::Value kind, const TipData &what, const std::string &name)
	{
		// A failed assertion leaves only this helper: the picture is skipped and the test fails,
		// but the caller still goes on to the next tip.
		ASSERT_TRUE(the<TipsManager>().showTips(kind, what));
		tick(0.4);
		savePicture("tip_" + name);
	}
};
}

TEST_F(TipsPictureTest, Equipment)
{
	DATA_GOODS_BRIEF worn = makeEquipment(CLOTH, 8);
	// The last pair has 0 instead of a stone's goods id, so the picture also covers a hole without
	// a stone.
	worn.equip_info->hole_infos = {{1, 82140101}, {2, 82090201}, {3, 82110301}, {4, 0}};
	worn.equip_info->wash_attr_info = {{9, 36}, {15, 24}, {1, 120}};
	worn.equip_info->decompose_coin = 1300;
	// The worn cloth has to be known to the EquipController before the next tip opens, as that tip
	// compares the better cloth with it. The test stores no hat, so the tip after it is the plain
	// one.
	the<EquipController>().updateEquipInfo(worn);
	showAndPicture(TipsType::eEquip, makeEquipment(BETTER_CLOTH, 3), "equip_compared");
	showAndPicture(TipsType::eEquip, makeEquipment(HAT, 0), "equip");
	// The hat's tip is closed first, to keep it out of the picture of the dialog.
	the<TipsManager>().hideTips();
	MaterialOutPutUI::showDlg(FRAGMENT);
	tick(1);
	savePicture("where_to_get");
}

TEST_F(TipsPictureTest, Goods)
{
	showAndPicture(TipsType::eGoodsGeneral, makeGoods(BUNS, 5), "goods");
	showAndPicture(TipsType::eStone, makeGoods(BETTER_JADE, 3), "stone");
	showAndPicture(TipsType::eStone, TipItem::createInlaidStone(BETTER_JADE, 3, 2), "stone_inlaid");
	showAndPicture(TipsType::eMountEquip, TipItem(makeEquipment(86200203, 4), TipItem::worn), "mount_equip");
	showAndPicture(TipsType::eMaterial, makeGoods(FRAGMENT, 7), "material");
	showAndPicture(TipsType::eMaterial, makeGoods(FODDER, 7), "fodder");
	showAndPicture(TipsType::eCurrencyExp, RewardItem(RewardType::eCoin, 1200), "currency");
	showAndPicture(TipsType::about, TipText{"骰子", "停在此处可得到一枚骰子，运气好时还会得到如意骰子。"}, "text");
	showAndPicture(TipsType::eFriend, PlayerCard(DATA_SCENE_USER{.player_id = ObjId(77), .name = "凌霜"}), "player");
	showAndPicture(TipsType::eMountSkill, TipMountSkill{"踏雪", "坐骑奔跑时，主人的身法提升二十点。"}, "mount_skill");
	showAndPicture(TipsType::eSkill, TipSkill{the<SkillCfg>().get(30901), 1, true}, "skill");
	// No button is tapped here, so the three callbacks can be empty. The stone of the shop picture
	// below is built without them.
	const TipWeaponStone own{{.goods_id = 86010101, .lv = 2, .exp = 30}, [] {}, [] {}, [] {}};
	showAndPicture(TipsType::eWeaponStoneUpgrade, own, "weapon_stone");
	showAndPicture(TipsType::eWeaponStoneUpgradeNosuit, own, "weapon_stone_alone");
	showAndPicture(TipsType::eWeaponStoneNormal, TipWeaponStone{{.goods_id = 86010101}}, "weapon_stone_shop");
	showAndPicture(TipsType::eFriendPopup, PlayerCard(DATA_SCENE_USER{.player_id = ObjId(77), .name = "凌霜"}),
				   "friend");
	showAndPicture(TipsType::eTrailBarrier, TipTrialBarrier{"辟邪关", "坐骑装备与精铁", "周一、周四、周日开放"},
				   "trial_barrier");
}

// The tip of a better hat in the bag compares it with the worn one, and has a button to put it on.
TEST_F(TipsPictureTest, BagTipComparesAndEquipsAHat)
{
	Player &player = *server().findPlayerByName("灯影");
	giveRewards(player, {{.type = RewardType::eExp, .num = 900000}});
	// Both hats are placed on the server's side, so the client has to learn of them the way it
	// does in a real game.
	wearNewItem(player, 81200101, 0);
	putIntoBag(player, HAT, 1);
	closeTownDialogs();
	CharacterUI::showDlg();
	tick(1.5);
	tap(findVisibleNode("equip")->localToWorld({0, 0}));
	tick(0.5);
	savePicture("tip_in_bag");

	tap("equiptips.load_equip");
	// The client's own record of the worn hat changes only after the tap has been processed, so
	// the test polls it. The cell may be empty meanwhile, hence the check for null before the
	// goods id is read.
	ASSERT_TRUE(wait([] {
		const auto *hat = the<EquipController>().get_load_equip_by_cell(EquipSubtype::eHat);
		return hat && hat->goods_id == HAT;
	}));
	tick(0.5);
	savePicture("tip_worn");
}

TEST_F(TipsPictureTest, TipShowsWhileAnAttributeIsPressed)
{
	CharacterUI::showDlg(CharacterUI::TabAttribute);
	tick(1.5);
	const Node &crit = *findVisibleNode("nodeAttrClick")->findChild(BattleAttribute::crit);
	// The middle is computed in the node's own coordinates and then converted, since touches are
	// given in world coordinates.
	const Vec2 middle = crit.localToWorld({crit.size().width / 2, crit.size().height / 2});
	// The finger stays down until touchEnded below. The tip and its picture must come in between,
	// because the release removes the tip.
	the<Input>().touchBegan(1, middle);
	tick(1);
	EXPECT_TRUE(findNode<Tip>());

	savePicture("tip_attribute");
	the<Input>().touchEnded(1, middle);
	tick(0.2);
	EXPECT_FALSE(findNode<Tip>());
}
