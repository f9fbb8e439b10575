/*
 * Shows the bag's grid in a window and checks that its cells, badges and taps follow changes made
 * to the bag on the server. The fixture records the goods of each tapped item in a list that the
 * tests compare at the end. A tick after each change to the bag lets the client update before a
 * cell is read.
 */
#include "features/pack/PackUI.h"
#include "AlertHand.h"
#include "GameTest.h"
#include "Shown.h"
#include "core/MultiLang.h"
#include "engine/Sprite.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/pack/BagGoods.h"
#include "features/role/RoleController.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "ui/Icons.h"

namespace {
constexpr int WASH_STONE = 91170001;
// The badges are looked up by these tags, so the numbers must equal those the grid gives its badge
// nodes.
enum BadgeTag { BETTER = 1000, COMPOSABLE, GIFT };

const Shown grid([] { the<Theatre>().stage()->addNew<PackUI>(PackOptions{}).setPosition(300, 80); });

class PackUIPictureTest : public GamePictureTest {
protected:
	PackUIPictureTest() { enterGame(); }

	PackUI &showGrid(PackOptions options = {})
	{
		// This replaces any tap handler in the options passed in. It captures the fixture, so the
		// grid must not report taps after the fixture is gone.
		options.tapItem = [this](const DATA_GOODS_BRIEF &item, const GoodsRow &, ListItem &) {
			tappedGoods.push_back(item.goods_id);
		};
		auto grid = std::make_shared<PackUI>(std::move(options));
		grid->setPosition(400, 80);
		createWindow().add(grid);
		tick(1);
		return *grid;
	}

	Node &createWindow()
	{
		auto panel = std::make_shared<Panel>("common_window.png", Size{880, 584});
		panel->setPosition(568, 308);
		the<Theatre>().stage()->add(panel, LayerOrder::eULDialog);
		auto &content = panel->addNew<Node>();
		content.setPosition(-128, -16);
		return content;
	}

	void addToBag(int goodsId, int num) { putIntoBag(player(), goodsId, num); }
	Player &player() { return *server().findPlayerByName("灯影"); }
	static ListView &findCellList(PackUI &grid)
	{
		for(Node *child : grid.find("nodePackCell")->children())
			if(auto *list = dynamic_cast<ListView *>(child))
				return *list;
		throw std::logic_error("no cells");
	}

	// The badges of a cell, one letter for each: b for better equipment, g for gifts, c for stones to compose.
	static std::string getBadges(PackUI &grid, int index)
	{
		Node &cell = *findCellList(grid).get_item(index);
		const auto *icon = cell.find<Icon>("icon");
		std::string badges;
		if(cell.findChild(BETTER))
			badges += 'b';
		if(cell.findChild(GIFT))
			badges += 'g';
		// This badge hangs below the icon's extra node, not below the cell like the other two, so
		// a search of the cell's own children would miss it.
		if(icon && icon->extraNode->findChild(COMPOSABLE))
			badges += 'c';
		return badges;
	}

	void tapCell(PackUI &grid, int index) { tap(findCellList(grid).get_item(index)->localToWorld({0, 0})); }

	std::vector<int> tappedGoods;
};
}

TEST_F(PackUIPictureTest, CellsAndBadgesFollowTheBag)
{
	constexpr int OTHER_STONE = 82050101;
	addToBag(HAT, 1);
	addToBag(JADE, 3);
	addToBag(POUCH, 1);
	addToBag(WASH_STONE, 36);
	addToBag(OTHER_STONE, 2);
	addToBag(85100402, 8);
	addToBag(81310202, 1);
	addToBag(88050001, 99);
	addToBag(87010003, 3);
	addToBag(80310202, 5);
	tick(0.3);

	PackUI &grid = showGrid();
	savePicture("pack_grid");
	// Cells count from 1 in the order in which the goods were added: 1 is the hat, 2 the jade, 3
	// the pouch and 5 the other stone.
	EXPECT_EQ(getBadges(grid, 1), "b");
	EXPECT_EQ(getBadges(grid, 2), "c");
	EXPECT_EQ(getBadges(grid, 3), "g");
	EXPECT_EQ(getBadges(grid, 5), "") << "two stones are too few to compose";

	DATA_GOODS_BRIEF worn{.id = ObjId(1), .goods_id = HAT, .cell = EquipSubtype::eHat, .num = 1};
	the<EquipController>().updateEquipInfo(worn);
	// Triggering twice shows that a repeated update gives the same badges. The hat in the bag is
	// no better than the equal one now worn.
	for(int time = 0; time < 2; time++)
		the<Event>().Trigger(ON_EQUIP_INFO_UPDATE);
	EXPECT_EQ(getBadges(grid, 1), "");

	takeFromBag(player(), JADE, 1);
	tick(0.2);
	EXPECT_EQ(getBadges(grid, 2), "");

	tapCell(grid, 2);
	tapCell(grid, 20); // empty
	// The filter leaves the stones alone and closes the gaps: the jade is now in cell 1 and the
	// other stone, formerly in cell 5, in cell 2.
	grid.onFilterClick(PackFilter::eFilterStone);
	tick(0.2);
	tapCell(grid, 2);
	EXPECT_EQ(tappedGoods, (std::vector{JADE, OTHER_STONE}));

	takeFromBag(player(), JADE, 2);
	tick(0.2);
	tapCell(grid, 1);
	EXPECT_EQ(tappedGoods.back(), OTHER_STONE) << "the next stone moves up into the empty cell";

	grid.destroy();
	tick(0.2);
	// The count covers the whole test, so a request to sort at each change of the bag would fail
	// here too.
	EXPECT_EQ(server().countReceived<SortBag>(), 1);
}

TEST_F(PackUIPictureTest, LockedCellsCanBeBought)
{
	player().data<Bag>().cellCount = 8;
	// The cell count was changed on the server alone, so the client has to request the pack again
	// to learn of it.
	the<PackController>().requestPackData();
	tick(0.2);
	PackUI &grid = showGrid();
	// Tapping a locked cell offers all cells up to it: 11 - 8 = 3.
	tapCell(grid, 11);
	EXPECT_EQ(alertText(), text("pack.unlock_cell_tips", 60, 3));

	tapAlertButton("btnCancel");
	tapCell(grid, 11);
	tapAlertButton("btnOk");
	tick(0.3);
	EXPECT_EQ(the<PackController>().get_cell_num(), 11);

	// Cell 11 is now open but empty, so a tap neither offers a purchase nor reports an item.
	tapCell(grid, 11);
	EXPECT_FALSE(isAlertActive());
	EXPECT_TRUE(tappedGoods.empty());
	EXPECT_EQ(findCellList(showGrid({.columns = 6})).get_total_cell(), 300)
		<< "a wider grid has no more cells than are sold";
}
