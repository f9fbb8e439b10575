#pragma once
#include "ui/widgets/List.h"

class MenuItem;

struct SwipeOptions {
	bool sound = false; // whether a swipe plays the sound of a turned page
	bool mustEndInside = false; // whether a swipe is ignored if it ends to the left or right of the node
};
// Lets swipes across a node turn the pages of the list below it, and taps choose a cell.
void turnPagesBySwipes(Node &layer, ListView &list, SwipeOptions options = {});

// Hides the small arrows on the list's edges that point to further pages. For screens with their own page buttons.
void hidePageArrows(ListView &list);

// The action of a button that turns the pages of a list: `step` is 1 for the next page and -1 for the previous one.
void turnPage(ListView &list, int step);
// Disables the buttons while there is no page to turn to, and hides the small arrows on the list's edges.
void autoDisablePageButtons(ListView &list, MenuItem &previous, MenuItem &next);

// Call this before turning a page yourself. Plays the sound, and returns whether the next (`step` = 1) or previous
// (`step` = -1) page exists. If not, the player is told. Pages count from 1.
bool beginPageTurn(int currentPage, int step, int pageCount);

// A list with one row of cells per page. Swipes anywhere on the list turn the pages.
template <class Row> class PageList : public Node {
public:
	explicit PageList(const ListOptions &options) : listView(addNew<List<Row>>(options))
	{
		Node &layer = addNew<Node>();
		layer.setSize({options.width, options.height});
		turnPagesBySwipes(layer, listView);
	}

	List<Row> &listView;

	void set_data(std::vector<Row> rows) { listView.set_data(std::move(rows)); }
	// Null keeps the current handler.
	void setHandlers(decltype(List<Row>::renderItemHandler) render, decltype(List<Row>::clickItemHandler) click)
	{
		if(render)
			listView.renderItemHandler = std::move(render);
		if(click)
			listView.clickItemHandler = std::move(click);
	}
	void prev_page() { listView.prev_page(); }
	void next_page() { listView.next_page(); }
	int get_cur_page() const { return listView.get_cur_page(); }
	int get_total_page() const { return listView.get_total_page(); }
};
