#pragma once
#include "engine/Layout.h"

class ListView;

// One cell of a list. Its position is its middle, so its contents are placed around (0, 0).
class ListItem : public Node {
public:
	ListItem(ListView &list, int index, Size size);

	int get_cell_id() const { return index; } // the row's number, from 1
	ListView &get_list_view() const { return list; }
	float width() const { return size().width; }
	float height() const { return size().height; }

	// Fills the cell with a layout, aligned to the cell's lower left corner.
	Layout &load(const std::string &path, Layout::Handlers handlers = {});
	Layout &layout() const { return *form; } // only after `load`

	// The frame that marks the selected cell. `load` sets it to the layout's node "selectedBox". A child with the tag
	// `ListView::SELECTED_BOX_TAG` takes precedence.
	Node *selectedBox = nullptr;
	void setSelectedBoxVisible(bool visible);
	void onClick(bool byCode = true);

	Rect bounds() const override { return {-size().width / 2, -size().height / 2, size().width, size().height}; }

private:
	friend class ListView;
	void clear();

	ListView &list;
	const int index;
	std::shared_ptr<Layout> form;
};
