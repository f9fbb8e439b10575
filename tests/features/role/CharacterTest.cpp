/*
 * Equips a hero on the test server and checks how the character screen shows the result, both in
 * saved pictures and in the controllers' values. The fixture fills the server's records first and
 * lets the changes reach the client, so a test can open the screen at once. Other tests restart
 * the server to compare the stored hero with the old one, or fill the bag to see how its cells are
 * spread over the frames. The last fixture repeats the setup in windows of several shapes.
 */
#include "GameTest.h"
#include "TestFiles.h"
#include "core/MultiLang.h"
#include "engine/Theatre.h"
#include "features/equip/EquipController.h"
#include "features/pack/PackController.h"
#include "features/role/CharacterUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Wardrobe.h"
#include "net/messages/pt_13.h"
#include "scene/Game.h"
#include <chrono>
#include <iostream>

namespace {
constexpr int HAT = 81200101, GOOD_HAT = 81200202, JADE = 82010101;

class CharacterPictureTest : public GamePictureTest {
protected:
	explicit CharacterPictureTest(Size window = {1136, 640}) : GamePictureTest({}, window)
	{
		enterGame();
		// Writing to the server's record tells the client nothing. That is why the level 42 and
		// the gold 12680 are also pushed once the equipment is on.
		auto &hero = player().role.ga;
		hero.lv = 42;
		hero.gold = 12680;
		wearNewItem(player(), HAT, 8);
		wearNewItem(player(), 81310404, 8);
		wearNewItem(player(), 81400202, 5);
		wearNewItem(player(), 81500303, 6);
		wearNewItem(player(), 81600303, 4);
		wearNewItem(player(), 81800303, 4);
		player().push(HeroAttributesChanged{{{36, 42}, {32, 12680}, {33, 3580000}}});

		constexpr struct {
			int id, count;
		} bagGoods[] = {{81310505, 1},	{GOOD_HAT, 1}, {81700303, 1}, {JADE, 9},	  {82110201, 4},
						{91170001, 36}, {85010001, 1}, {85100402, 8}, {87010003, 20}, {88050001, 99}};
		for(auto &goods : bagGoods)
			putIntoBag(player(), goods.id, goods.count);
		tick(0.5);
	}

	Player &player() { return *server().findPlayerByName("灯影"); }

	// The list is the first child of the cell area, and a cell that hasn't been built yet is null.
	// Nothing here is checked for null except the cells, so the bag tab must already be on the
	// stage.
	static int countBuiltCells()
	{
		const Node *parent = the<Theatre>().stage()->find("nodePackCell");
		const auto *cells = dynamic_cast<ListView *>(parent->children().front());
		int built = 0;
		for(int index = 1; index <= cells->get_total_cell(); index++)
			if(cells->get_item(index))
				built++;
		return built;
	}

	void openTab(int tab = CharacterUI::TabPack)
	{
		CharacterUI::showDlg(tab);
		tick(1.5);
	}
};
}

TEST_F(CharacterPictureTest, BagAndAttributeTabs)
{
	openTab();
	savePicture("character_bag");
	EXPECT_EQ(CharacterUI::getCurTab(), CharacterUI::TabPack);
	tap("btnAttributeTab");
	tick(0.5);
	savePicture("character_attributes");
	EXPECT_EQ(CharacterUI::getCurTab(), CharacterUI::TabAttribute);
}

TEST_F(CharacterPictureTest, AttributesFollowTheEquipment)
{
	openTab(CharacterUI::TabAttribute);
	EXPECT_EQ(CharacterUI::getCurTab(), CharacterUI::TabAttribute);
	EXPECT_EQ(readLabel("ttfGuild"), text("guild.notjoin"));

	const int powerBefore = the<RoleController>().get_power();
	// Equipping takes the id of the single item in the bag, not the id of its kind, so the item is
	// looked up first.
	const auto *hat = the<PackController>().get_good_info_by_base_good_id(GOOD_HAT);
	the<EquipController>().load_equip(hat->id);
	tick(0.5);
	EXPECT_NE(the<RoleController>().get_power(), powerBefore);
	EXPECT_EQ(readLabel("ttfHp"), std::to_string(the<RoleController>().get_hp()));
	EXPECT_EQ(the<EquipController>().get_load_equip_by_cell(EquipSubtype::eHat)->goods_id, GOOD_HAT);

	CharacterUI::closeDlg();
	tick(0.5);
	// A closed screen reports tab 0, which differs from both tabs checked above.
	EXPECT_EQ(CharacterUI::getCurTab(), 0);
	EXPECT_EQ(server().countReceived<SortBag>(), 1) << "the bag is sorted when the screen closes";
	EXPECT_TRUE(the<Game>().getGameLayer()->visible());
}

TEST_F(CharacterPictureTest, BagAndEquipmentSurviveAServerRestart)
{
	// The old player is still read after the restart, so both servers must live until the end of
	// the test.
	Player &oldPlayer = player();
	const auto newServer = restartServer(server());
	Player &restoredPlayer = *newServer->findPlayerByName("灯影");
	EXPECT_EQ(restoredPlayer.data<Bag>().count(JADE), 9);
	// The fixture puts on six items. The assertion stops the test before begin() is used on an
	// empty collection.
	ASSERT_EQ(restoredPlayer.data<Wardrobe>().worn.size(), 6u);
	EXPECT_EQ(restoredPlayer.data<Wardrobe>().worn.begin()->second.equip_info->strengthen_step, 8);
	recalculateAttributes(restoredPlayer); // recalculates the strength from the equipment, as a level-up does
	EXPECT_EQ(restoredPlayer.role.ba.total_attack, oldPlayer.role.ba.total_attack);
}

// Each frame creates only a few cells, so that none takes long.
TEST_F(CharacterPictureTest, FullBagIsBuiltOverSeveralFrames)
{
	auto &bag = player().data<Bag>();
	bag.cellCount = 300;

	constexpr int GOODS[] = {81310505, 81200303, 82010101, 91170001, 85010001, 87010003, 81700303, 88050001};
	// The kinds repeat every eight cells: cell 1 gets the second kind and cell 8 the first. The
	// client still has its old bag until it requests the data below.
	for(int16_t cell = 1; cell <= bag.cellCount; cell++)
		bag.goods[cell] = {.id = ObjId(cell), .goods_id = GOODS[cell % std::size(GOODS)], .cell = cell, .num = 1};
	the<PackController>().requestPackData();
	tick(0.5);
	CharacterUI::showDlg();

	double longestFrame = 0; // in seconds
	int builtCells = 0, mostCellsPerFrame = 0;
	for(int frame = 0; frame < 60; frame++) {
		const auto start = std::chrono::steady_clock::now();
		tick();
		const std::chrono::duration<double> frameTime = std::chrono::steady_clock::now() - start;
		longestFrame = std::max(longestFrame, frameTime.count());

		// Counting needs the finished screen, so earlier frames are skipped. The difference to the
		// previous frame is what one frame has built: going from 8 to 12 cells counts as 4.
		if(CharacterUI::getBuiltInstance()) {
			const int builtCellsBefore = builtCells;
			builtCells = countBuiltCells();
			mostCellsPerFrame = std::max(mostCellsPerFrame, builtCells - builtCellsBefore);
		}
	}

	// The time depends on the machine, so it is only reported. The test judges by the number of
	// cells instead.
	RecordProperty("longest_frame_ms", int(longestFrame * 1000));
	std::cout << "longest frame: " << int(longestFrame * 1000) << " ms" << std::endl;
	EXPECT_LE(mostCellsPerFrame, 4);
	// Without a lower limit, a bag that builds nothing would also pass the check above.
	EXPECT_GE(builtCells, 40);
	savePicture("character_full_bag");
}

// Windows with aspect ratios of 4:3, 3:2, 16:9 and 20:9.
class CharacterShapesPictureTest : public CharacterPictureTest, public testing::WithParamInterface<Size> {
protected:
	// The parameter can be read this early because gtest sets it before it creates the fixture.
	CharacterShapesPictureTest() : CharacterPictureTest(GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(Windows, CharacterShapesPictureTest,
						 testing::ValuesIn(windowSizes({{1024, 768}, {960, 640}, {1422, 640}})));

TEST_P(CharacterShapesPictureTest, FitsTheWindow)
{
	const std::string shape = std::to_string(int(GetParam().width));
	openTab();
	savePicture("character_" + shape);
	const Node *exitButton = findVisibleNode("btnExit");
	ASSERT_TRUE(exitButton);
	// The point 60, 60 is measured in the button's own coordinates and has to lie inside the
	// window on both axes. The added 1 allows for rounding.
	EXPECT_LT(exitButton->localToWorld({60, 60}).x, the<Theatre>().visibleSize().width + 1);
	EXPECT_LT(exitButton->localToWorld({60, 60}).y, the<Theatre>().visibleSize().height + 1);
}
