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
			cell.addNew<Node>().tag = ListView::SELECTED_BOX_TAG;
		};
		list.clickItemHandler = [this](int row, ListTap tap) {
			clicks += std::to_string(row) + (tap.previous ? "<" + std::to_string(tap.previous->get_cell_id()) : "") +
					  (tap.byCode ? "! " : " ");
		};
		list.pageChangeHandler = [this](int page) { pages += std::to_string(page) + ' '; };
		return list;
	}
	static std::vector<int> numbers(int count)
	{
		std::vector<int> all(count);
		std::iota(all.begin(), all.end(), 1);
		return all;
	}
	// The ranges of cells that were built, or only of the visible ones: "1-10 13-13".
	static std::string builtCells(const Numbers &list, bool onlyVisible = false)
	{
		std::string text;
		const auto in = [&](int index) {
			const ListItem *cell = list.get_item(index);
			return cell && (!onlyVisible || cell->visible());
		};
		for(int first = 1; first <= list.get_total_cell(); first++) {
			int last = first;
			while(in(last))
				last++;
			if(last > first)
				text += (text.empty() ? "" : " ") + std::to_string(first) + '-' + std::to_string(last - 1);
			first = last;
		}
		return text;
	}
	static bool isCellSelected(const Numbers &list, int index)
	{
		return list.get_item(index)->findChild(ListView::SELECTED_BOX_TAG)->visible();
	}

	int rendered = 0;
	std::string clicks, pages;
};
}

TEST_F(ListTest, PositionsOfPagesAndCellsFollowTheOptions)
{
	struct Case {
		const char *what;
		ListOptions options;
		int rows, pages;
		Size content;
		int cell;
		Vec2 at; // position of that cell
		int page;
		Vec2 offset; // of the list, on that page
	};
	const Case cases[] = {
		{"3 by 2, across", {300, 200, 3, 2, DIRECTION_HORIZONTAL, 10}, 14, 3, {920, 200}, 14, {770, 150}, 3, {-620, 0}},
		{"a row of 4 with a short end",
		 {400, 100, 4, 1, DIRECTION_HORIZONTAL, 10},
		 10,
		 3,
		 {1020, 100},
		 10,
		 {970, 50},
		 3,
		 {-610, 0}},
		{"a column of 4 with a short end",
		 {100, 400, 1, 4, DIRECTION_VERTICAL, 10},
		 10,
		 3,
		 {100, 1020},
		 9,
		 {50, 150},
		 3,
		 {0, 0}},
		{"its first page", {100, 400, 1, 4, DIRECTION_VERTICAL, 10}, 10, 3, {100, 1020}, 1, {50, 970}, 1, {0, -620}},
		{"a grid, down", {200, 200, 2, 2, DIRECTION_VERTICAL}, 6, 2, {200, 400}, 5, {50, 150}, 1, {0, -200}},
		{"room above",
		 {100, 200, 1, 2, DIRECTION_HORIZONTAL, 9, true, true, true, 30},
		 4,
		 2,
		 {100, 430},
		 1,
		 {50, 380},
		 1,
		 {0, -200}},
		{"both extras: across",
		 {100, 200, 1, 1, DIRECTION_VERTICAL, 0, true, true, false, 30, 20},
		 2,
		 2,
		 {200, 200},
		 2,
		 {150, 130},
		 2,
		 {-100, 0}}};
	for(auto &it : cases) {
		SCOPED_TRACE(it.what);
		auto &list = addList(it.options);
		list.set_data(numbers(it.rows));
		EXPECT_EQ(list.get_total_page(), it.pages);
		EXPECT_EQ(list.container().size(), it.content);
		list.set_page(it.page);
		EXPECT_EQ(list.offset(), it.offset);
		EXPECT_EQ(list.get_cur_page(), it.page);
		ASSERT_TRUE(list.get_item(it.cell));
		EXPECT_EQ(list.get_item(it.cell)->position(), it.at);
	}
}

TEST_F(ListTest, BuildsNearbyPagesAndHidesDistantOnes)
{
	auto &list = addList({100, 100, 1, 5, DIRECTION_VERTICAL});
	list.set_data(numbers(30));
	EXPECT_EQ(builtCells(list), "1-10");
	list.next_page();
	EXPECT_EQ(builtCells(list), "1-15");
	list.set_page(5);
	EXPECT_EQ(builtCells(list, true), "1-5 11-30");
	list.set_page(4);
	list.set_page(3);
	EXPECT_EQ(builtCells(list, true), "1-20");
	EXPECT_EQ(rendered, 30);
	EXPECT_EQ(pages, "2 5 4 3 ");
	list.set_page(7);
	list.set_page(0);
	EXPECT_EQ(list.get_cur_page(), 3);

	auto &all = addList({.width = 100, .height = 100, .create_all_page = true});
	all.set_data(numbers(9));
	all.set_page(5);
	EXPECT_EQ(builtCells(all, true), "1-9");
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
	tap({250, 310}); // in the extra height beyond the page
	EXPECT_TRUE(isCellSelected(list, 1));
	tap({250, 310});
	EXPECT_EQ(clicks, "1 1<1 ");
	clicks.clear();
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
	auto &list = addList({.width = 300, .height = 100, .align_page = true});
	list.set_data(numbers(3));
	const auto after = [&](float by) {
		drag({150, 50}, {by, 0});
		tick(0.5);
		return std::pair(list.get_cur_page(), list.offset().x);
	};
	EXPECT_EQ(after(-40), std::pair(1, 0.0f));
	EXPECT_EQ(after(-41), std::pair(2, -300.0f));
	EXPECT_EQ(after(-120), std::pair(3, -600.0f));
	EXPECT_EQ(after(-120), std::pair(3, -600.0f)); // the list stays on its last page
	EXPECT_EQ(after(60), std::pair(2, -300.0f));
	list.next_page();
	tick(0.1);
	tap({150, 50}); // a tap while the page turns only delays it
	tick(0.5);
	EXPECT_EQ(list.offset().x, -600);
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
	for(int frame = 0; frame < 240; frame++) {
		tick();
		const float top = list.container().size().height + list.offset().y;
		for(float y = 10; y < 200; y += 45) {
			const int index = int((list.container().size().height - (y - list.offset().y)) / 50) + 1;
			ASSERT_TRUE(index > 500 || (list.get_item(index) && list.get_item(index)->visible()))
				<< top << ' ' << index;
		}
	}
	EXPECT_GT(list.get_cur_page(), 3);
	EXPECT_EQ(pages.substr(pages.size() - 1 - std::to_string(list.get_cur_page()).size()),
			  std::to_string(list.get_cur_page()) + " ");
	EXPECT_LT(rendered, 4 * (list.get_cur_page() + 2));
}

TEST_F(ListTest, AsyncListBuildsOneCellPerFrame)
{
	auto &list = addList({.width = 400, .height = 100, .repeat_x = 20, .align_page = true, .async_list = true});
	list.set_data(numbers(60));
	EXPECT_EQ(builtCells(list), "");
	tick();
	EXPECT_EQ(builtCells(list), "1-1");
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
	std::string seen;
	texts.clickItemHandler = [&](const std::string &row, ListTap tap) {
		texts.clickItemHandler = nullptr;
		texts.set_data({"another", "and", "more"});
		seen = row + std::to_string(tap.cell.get_cell_id());
	};
	texts.set_data({"a text that is too long to be kept in place"});
	tap({50, 50});
	EXPECT_EQ(seen, "a text that is too long to be kept in place1");
}

TEST_F(ListTest, CellsSlideInOneAfterAnother)
{
	auto &list = addList({.width = 100, .height = 100, .repeat_y = 2, .direction = DIRECTION_VERTICAL});
	list.set_data(numbers(2));
	list.prepareMoveIn();
	EXPECT_EQ(list.get_item(2)->position().x, 150);
	list.runActionMoveIn();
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
	drag({150, 50}, {-49, 0});
	drag({250, 50}, {80, 0}); // ends outside the list
	tick(0.3);
	EXPECT_EQ(pager.get_cur_page(), 1);
	tap({250, 50});
	EXPECT_EQ(clicks, "5 3 ");
}
