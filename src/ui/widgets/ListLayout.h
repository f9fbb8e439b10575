#pragma once
#include "engine/Geometry.h"
#include "ui/widgets/Direction.h"
#include <algorithm>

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

// The positions of a list's pages and cells. The pages follow each other along the list: from left to right in a
// horizontal list, from top to bottom in a vertical one. Pages and cells count from 1.
class ListLayout {
public:
	explicit ListLayout(const ListOptions &options, int cellCount = 0);

	bool isHorizontal() const { return options.direction == DIRECTION_HORIZONTAL; }
	int cellCount() const { return cells; }
	int cellsPerPage() const { return options.repeat_x * options.repeat_y; }
	int pageCount() const { return (cells + cellsPerPage() - 1) / cellsPerPage(); }
	int firstCell(int page) const { return (std::max(page, 1) - 1) * cellsPerPage() + 1; }
	int lastCell(int page) const { return std::min(page * cellsPerPage(), cells); }
	int pagesInViewPerSide() const; // how many pages before and after the current one may come into view

	Size cellSize() const { return {options.width / options.repeat_x, options.height / options.repeat_y}; }
	Size contentSize() const;
	Vec2 cellPosition(int index) const; // the middle of the cell, from the lower left corner of the content

	// The offset of the content that shows a page. In a vertical list, it is 0 for the last page, and lower for others.
	Vec2 pageOffset(int page) const;
	int nearestPage(Vec2 offset) const;

private:
	// Along the list:
	float pageDistance() const; // from the start of a page to the start of the next one
	float cellLength() const { return isHorizontal() ? cellSize().width : cellSize().height; }
	float contentLength() const;
	float scrolledDistance(int page) const; // how far the list has moved when it shows this page

	bool isLastPageShorter() const;
	int cellsOnPartialPage() const { return cells % cellsPerPage(); }

	ListOptions options;
	int cells;
};
