#pragma once
#include "engine/Signal.h"
#include "ui/widgets/ListView.h"
#include <span>

// What a click handler is told besides the row.
struct ListTap {
	ListItem &cell;
	ListItem *before; // the cell selected until now, also this one; null for none
	bool byCode; // by `click_item`: no click sound then
};

// A list or grid of rows of any one type. The screen says how a row is drawn into its cell, and hands over the rows:
//
//	auto &list = List<Mail>::in(node("nodeList"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
//	list.renderItemHandler = [](ListItem &cell, const Mail &mail) {
//		cell.load("ui/mail/item").node<Label>("ttfTitle").setText(mail.title);
//	};
//	list.clickItemHandler = [this](const Mail &mail, ListTap) { open(mail); };
//	list.set_data(mails);
template <class Row> class List : public ListView {
public:
	using ListView::ListView;

	// A list on a place of the layout, each page as large as the place unless the options say otherwise.
	static List &in(Node &place, ListOptions options)
	{
		if(options.width <= 0)
			options.width = place.size().width;
		if(options.height <= 0)
			options.height = place.size().height;
		return place.make<List>(options);
	}

	std::function<void(ListItem &cell, const Row &row)> renderItemHandler;
	std::function<void(const Row &row, ListTap tap)> clickItemHandler;

	// The same number of rows keeps page, offset and selection; another one starts again at page 1.
	void set_data(std::vector<Row> to)
	{
		rows = std::make_shared<std::vector<Row>>(std::move(to));
		setCount(rows->size());
	}
	// To change rows in place; `refresh` then shows it.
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
	// The handlers may set other rows: those at hand live on until they return.
	void render(ListItem &cell) override
	{
		const auto held = rows;
		if(renderItemHandler)
			renderItemHandler(cell, (*held)[cell.get_cell_id() - 1]);
	}
	void clicked(ListItem &cell, ListItem *before, bool byCode) override
	{
		const auto held = rows;
		fire(clickItemHandler, (*held)[cell.get_cell_id() - 1], ListTap{cell, before, byCode});
	}

private:
	std::shared_ptr<std::vector<Row>> rows = std::make_shared<std::vector<Row>>();
};
