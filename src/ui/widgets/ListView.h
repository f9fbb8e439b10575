#pragma once
#include "engine/ScrollView.h"
#include "ui/widgets/ListItem.h"
#include "ui/widgets/ListLayout.h"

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
	int get_total_page() const { return layout.pageCount(); }
	int get_total_cell() const { return layout.cellCount(); }

	// Acts like a tap on the cell, if it is built. `byCode` tells the click handler that the player didn't tap it.
	void click_item(int index, bool byCode = true);
	ListItem *get_item(int index) const; // null if the cell isn't built
	// 0 for none. New rows don't reset it, so that a screen can select the same position again.
	int get_selectedIndex() const { return selected; }
	ListItem *get_selected_item() const { return get_item(selected); }
	void set_selected_item(int index); // without calling the click handler; 0 for none
	// Scrolls to the last row of a vertical list, or to the first column of a horizontal one. The index only selects
	// the cells that are built for this. Nothing calls it so far.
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

	void create_cells(int fromPage, int toPage);
	void remove_page_cells(int page); // only hides the cells
	void buildCell(int index);
	void clear();
	void render_page_change(int newPage);
	void showPage(int page, bool animated);
	void setCurrentPage(int page);
	void buildCellsInView();
	void checkPageLater();
	void check_page_align();
	void updateCurrentPage();
	void alignPage();
	void onClick(ListItem &cell, bool byCode);
	void listenForTaps();

	ListOptions options;
	ListLayout layout; // of the current rows
	std::vector<std::shared_ptr<ListItem>> cells; // by index - 1, null where none is built
	int curPage = -1;
	int windowPage = -1; // the page around which cells are built
	int selected = 0;
	int pressedIndex = 0; // the cell under the finger
	Vec2 touchBegan, dragStart;
	bool isPageCheckPending = false;
	std::vector<int> cellsMovingIn;
};
