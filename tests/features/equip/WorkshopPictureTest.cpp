/*
 * Takes pictures of the workshop's tabs and dialogs, and checks a few labels or lists beside each
 * one. The fixture gives the hero worn equipment and a bag of known content, and the expected
 * numbers in the tests are derived from these amounts. A test opens a screen, waits until it is
 * built and its pictures are loaded, and then saves the picture. Server items that are changed
 * directly reach an open tab only after the client has asked for them again. The `Shown` constants
 * open similar screens with data that they put into the client themselves.
 */
#include "GameTest.h"
#include "ScreenState.h"
#include "Shown.h"
#include "TextsIn.h"
#include "core/MultiLang.h"
#include "features/equip/DecomposeUI.h"
#include "features/equip/EquipInheritUI.h"
#include "features/equip/EquipInlayUI.h"
#include "features/equip/EquipSources.h"
#include "features/equip/EquipUI.h"
#include "features/equip/Furnished.h"
#include "features/equip/JadeStoneSuiteUI.h"
#include "features/equip/WorkshopGoods.h"
#include "features/pack/PackController.h"
#include "ui/AlertManager.h"

namespace {
// The jade stone is inlaid in the first hole.
DATA_GOODS_BRIEF makeStrengthenedItem(int goodsId, int step, int jade = 0)
{
	// The goods id also serves as the object's id, so two items made from different goods have
	// different ids.
	DATA_GOODS_BRIEF item{.id = ObjId(goodsId), .goods_id = goodsId, .num = 1, .equip_info = newEquipInfo(goodsId)};
	item.equip_info->strengthen_step = step;
	item.equip_info->hole_infos[0].base_goods_id = jade;
	return item;
}

const Shown equipSources([] { showLackOfEquipAlert(GoodType::eEquip, EquipSubtype::eHat); });
const Shown inheritance([] { EquipInheritUI::showDlg(EquipmentUpgradesTransferred{}); });
const Shown decomposing([] { DecomposeUI::showDlg(makeStrengthenedItem(HAT, 3)); });
// The stone is put directly into the client's list of goods, under the key 1 that matches its
// cell. The chooser then has a stone of the wanted kind to offer.
const Shown jadeChooser([] {
	the<PackController>().getGoodsList()[1] = {.id = ObjId(1), .goods_id = ATTACK_JADE, .cell = 1, .num = 1};
	EquipInlayUI::showDlg(InlayWish{EquipSubtype::eCloth, 1, get_jade_stone_type(ATTACK_JADE)});
});
const Shown washing([] {
	DATA_GOODS_BRIEF hat = makeStrengthenedItem(HAT, 3);
	// The cell says where the hat is worn. It is set before the update, so that the wash tab finds
	// a piece in the hat's slot.
	hat.cell = EquipSubtype::eHat;
	the<EquipController>().updateEquipInfo(hat);
	EquipUI::showDlg(ScreenArg{.number = EquipTab::TabXilian});
});

// The hero wears equipment, and has stones, materials and spare equipment in the bag.
class WorkshopPictureTest : public GamePictureTest {
protected:
	// The wash test calculates its expected label from this number, so the amount can be changed
	// here alone.
	static constexpr int WASH_STONES = 86;

	WorkshopPictureTest()
	{
		constexpr int CRITICAL_JADE = 82090101, PIERCING_JADE = 82110101, CLOTH_FRAGMENT = 80310303;
		enterGame();
		prepareForWorkshop(player());
		// Four of each kind: one more than the three that a better jade costs, so the compose tab
		// can show "4/3".
		for(int jade : {ATTACK_JADE, ATTACK_JADE_2, CRITICAL_JADE, PIERCING_JADE, LIFE_JADE, DEFENCE_JADE_2})
			putIntoBag(player(), jade, 4);
		putIntoBag(player(), WASH_STONE, WASH_STONES);
		putIntoBag(player(), CLOTH_FRAGMENT, 1);
		// The array is declared further down in the class. That works because the bodies of member
		// functions are compiled as if the class were already complete.
		for(int equipment : SPARE_EQUIPMENT)
			putIntoBag(player(), equipment, 1);
		tick(0.2); // until the bag and the hero's new power have arrived
		// Announcements that are still running could otherwise appear in the pictures.
		EXPECT_TRUE(wait(areAnnouncementsOver));
	}

	Player &player() { return *server().onlinePlayers()[0]; }

	// Counts holes from 1, as the labels do: hole 1 is element 0 of `hole_infos`. It changes only
	// the server's item, so a client that already has the item must call `queryInfo` afterwards.
	// The part has to hold a worn item, since the result isn't checked.
	void inlay(int part, int hole, int jade)
	{
		player().data<Wardrobe>().wornItemAt(part)->equip_info->hole_infos.at(hole - 1).base_goods_id = jade;
	}

	// A failed `ASSERT_TRUE` in a helper leaves only the helper, so the test itself continues with
	// its next line.
	void openTab(int tab)
	{
		EquipUI::showDlg(ScreenArg{.number = tab});
		ASSERT_TRUE(wait(hasOpened<EquipUI>));
	}

	void selectCloth()
	{
		EquipUI::select_strengthen_equip(EquipSubtype::eCloth);
		tick(0.2); // until its pictures are loaded
	}

	// Trousers, and two pairs each of shoes and earrings.
	static constexpr int SPARE_EQUIPMENT[] = {81400101, 81500101, 81600101, 81500202, 81600202};
};
}

TEST_F(WorkshopPictureTest, StrengthenTabShowsTheSelectedItem)
{
	openTab(EquipTab::TabStrengthen);
	selectCloth();
	savePicture("workshop_strengthen");
	EXPECT_EQ(readLabel("ttfStrengthenTitle"), "燎夜甲 Lv30");
}

TEST_F(WorkshopPictureTest, QualityTabShowsTheUpgradedItem)
{
	openTab(EquipTab::UpgradeQuality);
	selectCloth();
	savePicture("workshop_quality");
	EXPECT_EQ(readLabel("ttfQualityItem"), "燎夜甲");
	EXPECT_EQ(readLabel("ttfQualityTarget"), "赤烽甲");
}

TEST_F(WorkshopPictureTest, InlayTabShowsTheInlaidJade)
{
	inlay(EquipSubtype::eCloth, 1, ATTACK_JADE);
	// Fetches the changed item from the server. Without this the client would still show an empty
	// first hole.
	the<EquipController>().queryInfo();
	tick(0.2);
	openTab(EquipTab::TabInlay);
	selectCloth();
	savePicture("workshop_inlay");
	EXPECT_EQ(readLabel("ttfHole1"), "攻击+5");
	EXPECT_EQ(readLabel("ttfHole2"), "");
}

TEST_F(WorkshopPictureTest, WashTabAsksWhetherToKeepTheResult)
{
	openTab(EquipTab::TabXilian);
	tap("btnXilian2");
	ASSERT_TRUE(wait([this] { return readLabel("ttfXilian3") == text("equip.save_wash_tip"); }));
	savePicture("workshop_wash");
	// 86 stones less five leave 81.
	EXPECT_EQ(readLabel("ttfWashStone"), std::to_string(WASH_STONES - 5)) << "the button washes five times";
}

TEST_F(WorkshopPictureTest, SpareEquipmentIsDecomposedInTheCauldron)
{
	openTab(EquipTab::TabDecompose);
	tap("btnDecompose1"); // selects all spare equipment
	tick(0.2);
	savePicture("workshop_decompose");
	const auto hasItem = [this](int slot) {
		return !findVisibleNode("nodeSlot" + std::to_string(slot))->children().empty();
	};
	// The array has five pieces and the slots count from 1, so an item in slot 5 means that the
	// whole spare equipment was selected.
	EXPECT_TRUE(hasItem(std::size(SPARE_EQUIPMENT)));

	tap("btnDecompose");
	// Slot 1 becomes empty once the request has been handled. The picture of the flash depends on
	// this moment, so the time is counted from here.
	ASSERT_TRUE(wait([&] { return !hasItem(1); }));
	tick(0.6); // The cauldron flashes.
	savePicture("workshop_decomposing");

	ASSERT_TRUE(wait(isAlertActive));
	tick(0.5); // until the alert has grown to its full size
	savePicture("workshop_decomposed");
	const std::string result = collectTexts(*currentAlert());
	EXPECT_NE(result.find("洗练石×2"), std::string::npos) << result;
}

TEST_F(WorkshopPictureTest, ComposeTabShowsTheCostOfABetterJade)
{
	openTab(EquipTab::TabCompose);
	the<PackController>().prepare_for_compose(the<PackController>().get_good_info_by_base_good_id(ATTACK_JADE));
	tick(0.2); // until the jade's pictures are loaded
	savePicture("workshop_compose");
	EXPECT_EQ(readLabel("ttfComposeTarget"), "二级攻击玉");
	// Four jades are in the bag and three are needed for one of the next level.
	EXPECT_EQ(readLabel("ttfComposeNum"), "4/3");
}

TEST_F(WorkshopPictureTest, JadeChooserListsTheFittingStones)
{
	// The bag already has levels 1 and 2 of the attack jade, so level 3 makes three entries. The
	// other kinds in the bag must not be listed.
	putIntoBag(player(), ATTACK_JADE_3, 4);
	tick(0.2);
	EquipInlayUI::showDlg(InlayWish{EquipSubtype::eCloth, 1, get_jade_stone_type(ATTACK_JADE)});
	ASSERT_TRUE(wait(hasOpened<EquipInlayUI>));
	savePicture("jade_chooser");
	EXPECT_EQ(findList("nodeStones").get_total_cell(), 3);
}

TEST_F(WorkshopPictureTest, EightJadesResonate)
{
	// Two pieces with four holes each give the eight jades that the list reports as "8/8".
	for(int part : {EquipSubtype::eHat, EquipSubtype::eCloth})
		for(int hole = 1; hole <= 4; hole++)
			inlay(part, hole, LIFE_JADE_2);
	JadeStoneSuiteUI::showDlg();
	ASSERT_TRUE(wait(hasOpened<JadeStoneSuiteUI>));
	savePicture("jade_resonance");
	EXPECT_EQ(readLabel("ttfTitle"), "一级共鸣");
	EXPECT_TRUE(isTextVisible(findList("nodeInfo"), "8/8"));
}

TEST_F(WorkshopPictureTest, NewHatInheritsTheStepsOfTheOldOne)
{
	constexpr int NEW_HAT = 81200202;
	// Finds the label anew at each call, so it reads the current text. The screen has to be built
	// already, since the pointers aren't checked.
	const auto readStepOfNewHat = [] {
		return EquipInheritUI::getBuiltInstance()->node("nodeNew").find<Label>("ttfStep")->text();
	};
	// The three items are the old hat with 12 steps, the new hat before the transfer and the new
	// hat after it. The dialog first shows the second item's step 0 and later the third item's 12,
	// so both must differ for the test to notice the change.
	EquipInheritUI::showDlg(EquipmentUpgradesTransferred{
		.add_items = {{RewardType::eGoods, 1, LIFE_JADE}, {RewardType::eGoods, 1, DEFENCE_JADE_2}},
		.goods_info1 = makeStrengthenedItem(HAT, 12, LIFE_JADE_2),
		.goods_info2 = makeStrengthenedItem(NEW_HAT, 0),
		.goods_info3 = makeStrengthenedItem(NEW_HAT, 12, LIFE_JADE_2)});
	ASSERT_TRUE(wait(hasOpened<EquipInheritUI>));
	savePicture("inheritance");
	EXPECT_EQ(readStepOfNewHat(), "0");

	// The change happens during the animation, so the test waits for the label instead of a fixed
	// time.
	ASSERT_TRUE(wait([&] { return readStepOfNewHat() == "12"; }));
	tick(1); // until the returned stones have appeared
	savePicture("inherited");
	EXPECT_TRUE(wait([] { return !EquipInheritUI::getInstance(); })) << "the screen closes by itself";
}

TEST_F(WorkshopPictureTest, DecomposingShowsWhatTheHatReturns)
{
	DecomposeUI::showDlg(makeStrengthenedItem(HAT, 12, LIFE_JADE_2));
	ASSERT_TRUE(wait(hasOpened<DecomposeUI>));
	savePicture("decompose_one");
	// The hat returns four things, and the jade from its hole is expected in the fourth slot.
	const std::string lastItem = collectTexts(*findVisibleNode("nodeReturn4"));
	EXPECT_NE(lastItem.find("二级气血玉"), std::string::npos) << "the inlaid jade comes last: " << lastItem;
}

TEST_F(WorkshopPictureTest, SourcesOfHatsAreListed)
{
	showLackOfEquipAlert(GoodType::eEquip, EquipSubtype::eHat);
	tick(0.5); // until the alert has grown to its full size
	savePicture("equip_sources");
	EXPECT_TRUE(isTextVisible(*currentAlert(), text("equip.get_equip")));
	EXPECT_TRUE(findVisibleNode("btnGo"));
}
