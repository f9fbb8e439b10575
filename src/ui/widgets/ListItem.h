#pragma once
#include "engine/Layout.h"

class ListView;

// One cell of a list. It stands with its middle on its place, and what it shows is placed round that middle.
class ListItem : public Node {
public:
	ListItem(ListView &list, int index, Size size);

	int get_cell_id() const { return index; } // the row's number, from 1
	ListView &get_list_view() const { return list; }
	float width() const { return size().width; }
	float height() const { return size().height; }

	// Fills the cell with a layout, whose lower left corner is the cell's.
	Layout &load(const std::string &path, Layout::Handlers handlers = {});
	Layout &layout() const { return *form; } // the one loaded

	// The frame that marks the selected cell: the child tagged `ListView::SELECTED_BOX_TAG`, or this node, which is the
	// one named "selectedBox" in a loaded layout.
	Node *selectedBox = nullptr;
	void setSelectedBoxVisible(bool to);
	void onClick(bool byCode = true);

	Rect bounds() const override { return {-size().width / 2, -size().height / 2, size().width, size().height}; }

private:
	friend class ListView;
	void clear();

	ListView &list;
	const int index;
	std::shared_ptr<Layout> form;
};
