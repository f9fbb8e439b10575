#pragma once
#include "engine/ScrollView.h"
#include "ui/widgets/Direction.h"
#include "ui/widgets/ListItem.h"

struct ListOptions {
	float width = 0, height = 0; // of one page
	int repeat_x = 1, repeat_y = 1; // columns and rows of one page
	Direction direction = DIRECTION_HORIZONTAL;
	float page_gap = 0;
	bool enable_scroll = true;
	bool enable_click = true;
	bool align_page = false; // a drag turns whole pages
	// How much larger than one page the visible area is. If set, the list scrolls freely in that direction.
	float extra_height = 0, extra_width = 0;
	bool async_list = false; // builds missing cells one by one, in successive frames
	bool create_all_page = false; // builds all cells at once, for short lists
};

// The part of List<Row> that doesn't depend on the type of the rows. It lays out cells of equal size in pages, builds
// cells when their page comes near, hides them when it is left, and keeps one cell selected. Rows, cells and pages
// count from 1.
class ListView : public ScrollView {
public:
	static constexpr int SELECTED_BOX_TAG = 9999;

	explicit ListView(ListOptions options);
	~ListView() override;

	std::function<void(int page)> pageChangeHandler;
	std::function<void()> scrollHandler;

	void refresh(); // redraws all built cells
	void refresh_item(int index);

	void set_page(int page, bool animated = false);
	void next_page();
	void prev_page();
	int get_cur_page() const { return curPage; } // -1 until the first page is shown
	int get_total_page() const { return (count + cellsPerPage() - 1) / cellsPerPage(); }
	int get_total_cell() const { return count; }

	// Acts like a tap on the cell, if it is built. `byCode` tells the click handler that the player didn't tap it.
	void click_item(int index, bool byCode = true);
	ListItem *get_item(int index) const; // null if the cell isn't built
	int get_selectedIndex() const { return selected; } // 0 for none; other rows don't reset it
	ListItem *get_selected_item() const { return get_item(selected); }
	void set_selected_item(int index); // without calling the click handler; 0 for none
	void scroll_to_item(int index);

	// Moves the cells of the first page aside, so that `runActionMoveIn` can slide them in one by one.
	void prepareMoveIn();
	void runActionMoveIn();
	void setClickEnabled(bool enabled) { options.enable_click = enabled; }
	const ListOptions &m_parameters() const { return options; }

protected:
	void setRowCount(int rowCount); // has to be called after the rows were replaced
	virtual void renderCell(ListItem &cell) = 0;
	virtual void onCellClicked(ListItem &cell, ListItem *previous, bool byCode) = 0;

	void onOffsetChanged() override;
	void onDragBegan() override;
	void onReleased(bool dragged) override;

private:
	friend class ListItem;

	bool isHorizontal() const { return options.direction == DIRECTION_HORIZONTAL; }
	int cellsPerPage() const { return options.repeat_x * options.repeat_y; }
	int cellsOnPartialPage() const { return count % cellsPerPage(); }
	// Whether the last page is shorter than the others. That is so if it isn't full and the list has a single row or
	// column.
	bool isLastPageShorter() const;
	float pageDistance() const;
	int pagesInViewPerSide() const; // how many pages before and after the current one may come into view
	Size cellSize() const { return {options.width / options.repeat_x, options.height / options.repeat_y}; }
	Size contentSize() const;
	Vec2 pageOffset(int page) const;
	Vec2 cellPosition(int index) const;
	int get_cur_page_by_contentOffset() const;

	void create_cells(int fromPage, int toPage);
	void remove_page_cells(int page); // only hides the cells
	void buildCell(int index);
	void clear();
	void render_page_change(int newPage);
	void showPage(int page, bool animated);
	void setCurrentPage(int page);
	void buildCellsInView();
	void alignPageLater();
	void check_page_align();
	void onClick(ListItem &cell, bool byCode);
	void listenForTaps();

	ListOptions options;
	int count = 0;
	std::vector<std::shared_ptr<ListItem>> cells; // by index - 1, null where none is built
	int curPage = -1;
	int windowPage = -1; // the page around which cells are built
	int selected = 0;
	int pressedIndex = 0; // the cell under the finger
	Vec2 touchBegan, dragStart;
	bool isAlignPending = false;
	std::vector<int> cellsMovingIn;
};
