/*
 * Drives `List` and `PageList` through their own functions and through simulated fingers, and
 * checks positions, built cells, selection and reported pages. `addList` installs handlers that
 * log into `rendered`, `clicks` and `pages`, which add up over all lists of a test unless it
 * clears them. Cells and pages are counted from 1, so a value from `numbers` equals the index of
 * its cell.
 */
#include "engine/Touch.h"
#include "ui/WidgetTest.h"
#include "ui/widgets/PageList.h"
#include <numeric>

namespace {
class ListTest : public WidgetTest {
protected:
	using Numbers = List<int>;

	Numbers &addList(ListOptions options)
	{
		auto &list = stage().addNew<Numbers>(options);
		list.renderItemHandler = [this](ListItem &cell, int) {
			rendered++;
			// The list shows or hides the child with this tag to mark the selected cell, and
			// `isCellSelected` reads its visibility.
			cell.addNew<Node>().tag = ListView::SELECTED_BOX_TAG;
		};
		list.clickItemHandler = [this](int row, ListTap tap) {
			clicks += std::to_string(row);
			if(tap.previous)
				clicks += "<" + std::to_string(tap.previous->get_cell_id());
			clicks += tap.byCode ? "! " : " ";
		};
		list.pageChangeHandler = [this](int page) { pages += std::to_string(page) + ' '; };
		return list;
	}
	static std::vector<int> numbers(int count)
	{
		std::vector<int> rows(count);
		std::iota(rows.begin(), rows.end(), 1);
		return rows;
	}
	// The ranges of cells that were built, or only of the visible ones: "1-10 13-13".
	static std::string builtCells(const Numbers &list, bool onlyVisible = false)
	{
		std::string text;
		const auto isIncluded = [&](int index) {
			const ListItem *cell = list.get_item(index);
			return cell && (!onlyVisible || cell->visible());
		};
		// `end` stops at the first cell that isn't included, which the increment of the loop then
		// skips. Cells 1, 2 and 4 give "1-2 4-4". The inner loop has no bound of its own and
		// relies on `get_item` giving null beyond the last cell.
		for(int first = 1; first <= list.get_total_cell(); first++) {
			int end = first;
			while(isIncluded(end))
				end++;
			if(end > first)
				text += (text.empty() ? "" : " ") + std::to_string(first) + '-' + std::to_string(end - 1);
			first = end;
		}
		return text;
	}
	static bool isCellSelected(const Numbers &list, int index)
	{
		return list.get_item(index)->findChild(ListView::SELECTED_BOX_TAG)->visible();
	}

	int rendered = 0; // number of calls that draw a cell
	// The clicked rows. "3<2! " is a click on row 3 while cell 2 was selected; the "!" marks clicks by `click_item`.
	std::string clicks;
	std::string pages; // the numbers of the pages that were turned to
};
}

TEST_F(ListTest, PositionsOfPagesAndCellsFollowTheOptions)
{
	struct Case {
		const char *name;
		ListOptions options;
		int rowCount, pageCount;
		Size contentSize;
		int cell;
		Vec2 cellPosition;
		int page;
		// As y grows upwards, the first page of a column has the lowest offset, such as 400 - 1020
		// = -620, and the last page has 0.
		Vec2 pageOffset; // of the list, on that page
	};
	// In the first case six cells make a page, so 14 rows need 3 pages and 3 * 300 + 2 * 10 = 920
	// units. Cell 14 is the second on page 3, at 2 * 310 + 150 = 770. A last page with free places
	// is shortened in a single row or column, 2 * 410 + 200 = 1020, but not in a grid, 2 * 200 =
	// 400. With extra height the gap of 9 isn't added: 2 * 200 + 30 = 430.
	const Case cases[] = {
		{.name = "3 by 2, across",
		 .options = {.width = 300, .height = 200, .repeat_x = 3, .repeat_y = 2, .page_gap = 10},
		 .rowCount = 14,
		 .pageCount = 3,
		 .contentSize = {920, 200},
		 .cell = 14,
		 .cellPosition = {770, 150},
		 .page = 3,
		 .pageOffset = {-620, 0}},
		{.name = "a row of 4 with a short end",
		 .options = {.width = 400, .height = 100, .repeat_x = 4, .page_gap = 10},
		 .rowCount = 10,
		 .pageCount = 3,
		 .contentSize = {1020, 100},
		 .cell = 10,
		 .cellPosition = {970, 50},
		 .page = 3,
		 .pageOffset = {-610, 0}},
		{.name = "a column of 4 with a short end",
		 .options = {.width = 100, .height = 400, .repeat_y = 4, .direction = DIRECTION_VERTICAL, .page_gap = 10},
		 .rowCount = 10,
		 .pageCount = 3,
		 .contentSize = {100, 1020},
		 .cell = 9,
		 .cellPosition = {50, 150},
		 .page = 3,
		 .pageOffset = {0, 0}},
		{.name = "the first page of that column",
		 .options = {.width = 100, .height = 400, .repeat_y = 4, .direction = DIRECTION_VERTICAL, .page_gap = 10},
		 .rowCount = 10,
		 .pageCount = 3,
		 .contentSize = {100, 1020},
		 .cell = 1,
		 .cellPosition = {50, 970},
		 .page = 1,
		 .pageOffset = {0, -620}},
		{.name = "a grid, down",
		 .options = {.width = 200, .height = 200, .repeat_x = 2, .repeat_y = 2, .direction = DIRECTION_VERTICAL},
		 .rowCount = 6,
		 .pageCount = 2,
		 .contentSize = {200, 400},
		 .cell = 5,
		 .cellPosition = {50, 150},
		 .page = 1,
		 .pageOffset = {0, -200}},
		{.name = "with extra height, the pages go down",
		 .options = {.width = 100, .height = 200, .repeat_y = 2, .page_gap = 9, .align_page = true, .extra_height = 30},
		 .rowCount = 4,
		 .pageCount = 2,
		 .contentSize = {100, 430},
		 .cell = 1,
		 .cellPosition = {50, 380},
		 .page = 1,
		 .pageOffset = {0, -200}},
		{.name = "with extra height and width, the pages go across",
		 .options =
			 {.width = 100, .height = 200, .direction = DIRECTION_VERTICAL, .extra_height = 30, .extra_width = 20},
		 .rowCount = 2,
		 .pageCount = 2,
		 .contentSize = {200, 200},
		 .cell = 2,
		 .cellPosition = {150, 130},
		 .page = 2,
		 .pageOffset = {-100, 0}}};

	for(const Case &expected : cases) {
		SCOPED_TRACE(expected.name);
		auto &list = addList(expected.options);
		list.set_data(numbers(expected.rowCount));
		EXPECT_EQ(list.get_total_page(), expected.pageCount);
		EXPECT_EQ(list.container().size(), expected.contentSize);

		list.set_page(expected.page);
		EXPECT_EQ(list.offset(), expected.pageOffset);
		EXPECT_EQ(list.get_cur_page(), expected.page);

		ASSERT_TRUE(list.get_item(expected.cell));
		EXPECT_EQ(list.get_item(expected.cell)->position(), expected.cellPosition);
	}
}

TEST_F(ListTest, BuildsNearbyPagesAndHidesDistantOnes)
{
	auto &list = addList({100, 100, 1, 5, DIRECTION_VERTICAL});
	list.set_data(numbers(30));
	// A page has 5 cells. The current page and its neighbours are built, here pages 1 and 2.
	EXPECT_EQ(builtCells(list), "1-10");

	list.next_page();
	EXPECT_EQ(builtCells(list), "1-15");

	list.set_page(5);
	// The jump from page 2 to 5 hides cells 6 to 10, while page 1 stays visible.
	EXPECT_EQ(builtCells(list, true), "1-5 11-30");

	list.set_page(4);
	list.set_page(3);
	EXPECT_EQ(builtCells(list, true), "1-20");
	// Each of the 30 rows was drawn once, so hidden cells are shown again without being drawn
	// again.
	EXPECT_EQ(rendered, 30);
	EXPECT_EQ(pages, "2 5 4 3 ");

	// There are six pages, so 7 and 0 are both ignored.
	list.set_page(7);
	list.set_page(0);
	EXPECT_EQ(list.get_cur_page(), 3);

	auto &completeList = addList({.width = 100, .height = 100, .create_all_page = true});
	completeList.set_data(numbers(9));
	completeList.set_page(5);
	EXPECT_EQ(builtCells(completeList, true), "1-9");
}

TEST_F(ListTest, NewDataOfTheSameLengthKeepsPageAndSelection)
{
	auto &list = addList({100, 100, 1, 2, DIRECTION_VERTICAL});
	list.set_data({});
	EXPECT_EQ(list.get_cur_page(), -1);

	list.set_data(numbers(10));
	list.set_page(3);
	list.click_item(5);

	const Vec2 offset = list.offset();
	list.set_data({9, 8, 7, 6, 5, 4, 3, 2, 1, 0});
	EXPECT_EQ(list.offset(), offset);
	EXPECT_TRUE(isCellSelected(list, 5));
	EXPECT_EQ(pages, "3 ");

	// A different length takes the list back to page 1 and reports that page, yet the selected
	// index stays.
	list.set_data(numbers(11));
	EXPECT_EQ(list.get_cur_page(), 1);
	EXPECT_EQ(list.get_selectedIndex(), 5);
	EXPECT_EQ(pages, "3 1 ");

	list.set_data({});
	EXPECT_EQ(list.get_total_page(), 0);
	EXPECT_EQ(list.offset(), Vec2()) << "an empty list isn't scrolled";
	EXPECT_FALSE(list.get_selected_item());

	tap({50, 50});
	drag({50, 50}, {0, 60});
	tick(1);
}

TEST_F(ListTest, TapSelectsACellUnlessTheFingerMovesFar)
{
	auto &list =
		addList({.width = 100, .height = 100, .repeat_y = 2, .direction = DIRECTION_VERTICAL, .extra_height = 30});
	list.setPosition(200, 200);
	list.set_data(numbers(6));

	// The view reaches from 200 to 200 + 100 + 30 = 330. Rows are 50 high and start at the top, so
	// cell 1 lies between 280 and 330 and cell 2 between 230 and 280.
	tap({250, 310}); // in the extra height beyond the page
	EXPECT_TRUE(isCellSelected(list, 1));
	tap({250, 310});
	EXPECT_EQ(clicks, "1 1<1 ");
	clicks.clear();

	// Across the scrolling direction 29 units still make a click and 31 don't. Along it, 12 are
	// already too many.
	drag({250, 240}, {29, 0});
	EXPECT_EQ(clicks, "2<1 ");
	EXPECT_FALSE(isCellSelected(list, 1));

	drag({250, 240}, {31, 0});
	drag({250, 240}, {0, 12});
	tick(1);

	tap({250, 335}); // outside the list, on the clipped part of a cell

	list.setClickEnabled(false);
	tap({250, 240});
	list.setClickEnabled(true);

	stage().setVisible(false);
	tap({250, 240});
	stage().setVisible(true);

	pressAt({250, 240});
	the<TouchDispatcher>().cancelAllTouches(); // as when the screen closes
	liftFinger();
	EXPECT_EQ(clicks, "2<1 ");

	list.click_item(6); // ignored, since the cell isn't built
	EXPECT_EQ(list.get_selectedIndex(), 2);
	list.click_item(3);
	EXPECT_EQ(clicks, "2<1 3<2! ");
}

TEST_F(ListTest, DragTurnsAPageOnlyBeyondFortyUnits)
{
	// A page is 300 wide, so page 2 rests at -300 and page 3 at -600. After a drag of exactly 40
	// the list returns to 0, and one of 41 takes it on to -300.
	auto &list = addList({.width = 300, .height = 100, .align_page = true});
	list.set_data(numbers(3));

	struct Drag {
		float distance;
		int page; // after the drag
		float offset;
	};
	// The list stays on its last page.
	for(const Drag &expected : {Drag{-40, 1, 0}, {-41, 2, -300}, {-120, 3, -600}, {-120, 3, -600}, {60, 2, -300}}) {
		drag({150, 50}, {expected.distance, 0});
		tick(0.5);
		EXPECT_EQ(list.get_cur_page(), expected.page) << expected.distance;
		EXPECT_EQ(list.offset().x, expected.offset) << expected.distance;
	}

	list.next_page();
	tick(0.1);
	tap({150, 50}); // a tap while the page turns only delays it
	tick(0.5);
	EXPECT_EQ(list.offset().x, -600);
	// The drag beyond the last page turned no page and therefore isn't reported.
	EXPECT_EQ(pages, "2 3 2 3 ");
}

TEST_F(ListTest, FastScrollingShowsNoGapsAndReportsTheLastPage)
{
	auto &list = addList({.width = 100, .height = 200, .repeat_y = 4, .direction = DIRECTION_VERTICAL});
	list.set_data(numbers(500));

	pressAt({50, 20});
	for(int y = 20; y <= 180; y += 40)
		moveFinger({50, float(y)});
	liftFinger();

	constexpr float CELL_HEIGHT = 50;
	for(int frame = 0; frame < 240; frame++) {
		tick();
		const float contentHeight = list.container().size().height;
		// The points are 45 apart, less than the height of a cell, so a missing cell can't lie
		// between them. At first the offset is 200 - 25000 = -24800. The point y = 10 is then 190
		// below the top, in cell int(190 / 50) + 1 = 4.
		for(float y = 10; y < 200; y += 45) { // points on the visible part of the list
			const float distanceFromTop = contentHeight - (y - list.offset().y);
			const int index = int(distanceFromTop / CELL_HEIGHT) + 1;
			ASSERT_TRUE(index > 500 || (list.get_item(index) && list.get_item(index)->visible()))
				<< contentHeight + list.offset().y << ' ' << index;
		}
	}

	EXPECT_GT(list.get_cur_page(), 3);
	const std::string lastPage = std::to_string(list.get_cur_page()) + " ";
	EXPECT_EQ(pages.substr(pages.size() - lastPage.size()), lastPage);
	// The pages up to the one after the current page have 4 * (page + 1) cells, so this bound
	// allows little building ahead.
	EXPECT_LT(rendered, 4 * (list.get_cur_page() + 2));
}

TEST_F(ListTest, AsyncListBuildsOneCellPerFrame)
{
	auto &list = addList({.width = 400, .height = 100, .repeat_x = 20, .align_page = true, .async_list = true});
	list.set_data(numbers(60));
	EXPECT_EQ(builtCells(list), "");
	tick();
	EXPECT_EQ(builtCells(list), "1-1");

	// Twenty units are too few to turn the page. The list stays on page 1 and builds that page and
	// the next, but not cells 41 to 60.
	drag({150, 50}, {-20, 0});
	tick(1);
	EXPECT_EQ(builtCells(list), "1-40");

	list.next_page();
	list.set_data(numbers(2)); // the other cells are no longer built
	tick(1);
	EXPECT_EQ(builtCells(list), "1-2");
}

TEST_F(ListTest, ClickHandlerMayReplaceTheRows)
{
	auto &texts = stage().addNew<List<std::string>>(ListOptions{.width = 100, .height = 100});
	std::string clickedRow;
	texts.clickItemHandler = [&](const std::string &row, ListTap tap) {
		// The handler removes itself and the rows while it runs. `row`, `tap` and the captures are
		// used afterwards, so they have to stay alive until the call ends. The long text is stored
		// outside the string object, where a dangling reference is more likely to show.
		texts.clickItemHandler = nullptr;
		texts.set_data({"another", "and", "more"});
		clickedRow = row + std::to_string(tap.cell.get_cell_id());
	};

	texts.set_data({"a text that is too long to be kept in place"});
	tap({50, 50});
	EXPECT_EQ(clickedRow, "a text that is too long to be kept in place1");
}

TEST_F(ListTest, CellsSlideInOneAfterAnother)
{
	auto &list = addList({.width = 100, .height = 100, .repeat_y = 2, .direction = DIRECTION_VERTICAL});
	list.set_data(numbers(2));
	list.prepareMoveIn();
	EXPECT_EQ(list.get_item(2)->position().x, 150);

	list.runActionMoveIn();
	// The cells wait one list width to the right, at 150 instead of 50. After 0.09 seconds cell 1
	// is on its way, and cell 2 hasn't started.
	tick(0.09);
	EXPECT_LT(list.get_item(1)->position().x, 150);
	EXPECT_EQ(list.get_item(2)->position().x, 150);

	tick(0.4);
	EXPECT_EQ(list.get_item(2)->position().x, 50);
}

TEST_F(ListTest, SwipesTurnThePagesOfAPageList)
{
	auto &pager = stage().addNew<PageList<int>>(ListOptions{.width = 300, .height = 100, .repeat_x = 3});
	pager.setHandlers(nullptr, [&](int row, ListTap) { clicks += std::to_string(row) + ' '; });
	pager.set_data(numbers(7));

	drag({200, 50}, {-51, 0});
	tick(0.3);
	EXPECT_EQ(pager.get_cur_page(), 2);

	// 49 units are too few for a swipe, so this counts as a click on the middle cell of page 2,
	// which is row 3 + 2 = 5.
	drag({150, 50}, {-49, 0});
	// The finger ends at 250 + 80 = 330, beyond the width of 300, and the swipe still turns the
	// page.
	drag({250, 50}, {80, 0}); // ends outside the list
	tick(0.3);
	EXPECT_EQ(pager.get_cur_page(), 1);

	tap({250, 50});
	EXPECT_EQ(clicks, "5 3 ");
}
