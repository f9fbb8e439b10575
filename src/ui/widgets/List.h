#pragma once
#include "engine/Signal.h"
#include "ui/widgets/ListView.h"
#include <span>

// Passed to a click handler in addition to the row.
struct ListTap {
	ListItem &cell;
	ListItem *previous; // the previously selected cell, possibly the same one; null for none
	bool byCode; // clicked by `click_item`, so without a click sound
};

// A list or grid of rows of one type. The screen supplies the rows, and a function that draws a row into its cell:
//
//	auto &list = List<Mail>::createIn(node("nodeList"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
//	list.renderItemHandler = [](ListItem &cell, const Mail &mail) {
//		cell.load("ui/mail/item").node<Label>("ttfTitle").setText(mail.title);
//	};
//	list.clickItemHandler = [this](const Mail &mail, ListTap) { open(mail); };
//	list.set_data(mails);
template <class Row> class List : public ListView {
public:
	using ListView::ListView;

	// Adds a list to a node of the layout. A page is as large as that node, unless the options set another size.
	static List &createIn(Node &place, ListOptions options)
	{
		if(options.width <= 0)
			options.width = place.size().width;
		if(options.height <= 0)
			options.height = place.size().height;
		return place.addNew<List>(options);
	}

	std::function<void(ListItem &cell, const Row &row)> renderItemHandler;
	std::function<void(const Row &row, ListTap tap)> clickItemHandler;

	// If the number of rows is the same as before, page, offset and selection are kept. Otherwise the list starts at
	// page 1.
	void set_data(std::vector<Row> newRows)
	{
		rows = std::make_shared<std::vector<Row>>(std::move(newRows));
		setRowCount(rows->size());
	}
	// For changing rows in place; call `refresh` afterwards.
	std::span<Row> get_data() { return *rows; }

	using ListView::refresh_item;
	void refresh_item(int index, Row row)
	{
		if(index < 1 || index > get_total_cell())
			return;
		(*rows)[index - 1] = std::move(row);
		refresh_item(index);
	}

protected:
	// The handlers may replace the rows, so the old ones are kept until the handler returns.
	void renderCell(ListItem &cell) override
	{
		const auto held = rows;
		if(renderItemHandler)
			renderItemHandler(cell, (*held)[cell.get_cell_id() - 1]);
	}
	void onCellClicked(ListItem &cell, ListItem *previous, bool byCode) override
	{
		const auto held = rows;
		callIfSet(clickItemHandler, (*held)[cell.get_cell_id() - 1], ListTap{cell, previous, byCode});
	}

private:
	std::shared_ptr<std::vector<Row>> rows = std::make_shared<std::vector<Row>>();
};
