#pragma once
#include "ui/widgets/List.h"

class MenuItem;

// Lets swipes across a node turn the pages of the list below it, and taps choose a cell.
void turnPagesBySwipes(Node &layer, ListView &list);

// For a list whose screen has buttons that turn its pages: the small marks on its edges go.
void hideMarks(ListView &list);

// What a button does that turns a list's pages: to the one after the shown one, by 1, or before it, by -1.
void turnPage(ListView &list, int by);
// The two buttons rest where no page follows; the small marks on the list's edges go.
void setPageButtons(ListView &list, MenuItem &previous, MenuItem &next);

// The player turns from a page, from 1 on, to the one after or before it. He is told when there is none.
bool mayTurnPage(int from, int by, int pages);

// A list whose pages of a single row are turned by swipes, wherever on it they begin.
template <class Row> class PageList : public Node {
public:
	explicit PageList(const ListOptions &options) : listView(make<List<Row>>(options))
	{
		Node &layer = make<Node>();
		layer.setSize({options.width, options.height});
		turnPagesBySwipes(layer, listView);
	}

	List<Row> &listView;

	void set_data(std::vector<Row> rows) { listView.set_data(std::move(rows)); }
	// One that is null leaves the list's own.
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
