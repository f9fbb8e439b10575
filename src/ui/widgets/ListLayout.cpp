#include "ui/widgets/ListLayout.h"
#include <cmath>
#include <limits>

ListLayout::ListLayout(const ListOptions &options, int cellCount) : options(options), cells(cellCount) {}

float ListLayout::pageDistance() const
{
	return (isHorizontal() ? options.width : options.height) + options.page_gap;
}

int ListLayout::pagesInViewPerSide() const
{
	const float extraPages = (options.extra_width + options.extra_height) / pageDistance();
	return std::max(1.0f, std::ceil(extraPages + 0.5f));
}

// In a list with a single row or column, the last page ends with its last cell. In all others, it is as long as a full
// page.
bool ListLayout::isLastPageShorter() const
{
	const int cellsAcross = isHorizontal() ? options.repeat_y : options.repeat_x;
	return cellsAcross == 1 && cellsOnPartialPage() > 0 && pageCount() > 1;
}

float ListLayout::contentLength() const
{
	if(isLastPageShorter())
		return pageDistance() * (pageCount() - 1) + cellsOnPartialPage() * cellLength();
	return std::max(0.0f, pageDistance() * pageCount() - options.page_gap);
}

Size ListLayout::contentSize() const
{
	if(isHorizontal())
		return {contentLength(), options.height};
	return {options.width, contentLength() + options.extra_height};
}

Vec2 ListLayout::cellPosition(int index) const
{
	const int page = (index - 1) / cellsPerPage() + 1;
	const int cellOnPage = (index - 1) % cellsPerPage(); // from 0
	const int column = cellOnPage % options.repeat_x, row = cellOnPage / options.repeat_x;

	const float pageStart = (page - 1) * pageDistance();
	const float fromLeft = (column + 0.5f) * cellSize().width; // on the page
	const float fromTop = (row + 0.5f) * cellSize().height;
	if(isHorizontal())
		return {pageStart + fromLeft, options.height - fromTop + options.extra_height};
	return {fromLeft, contentLength() - pageStart - fromTop + options.extra_height};
}

float ListLayout::scrolledDistance(int page) const
{
	const bool isShorter = isLastPageShorter() && page == pageCount();
	if(!isShorter)
		return (page - 1) * pageDistance();

	// Turning to a shorter page moves the list by the cells of this page only, so that the view stays full.
	float lastTurn = cellsOnPartialPage() * cellLength();
	if(!isHorizontal())
		lastTurn += options.page_gap;
	return (page - 2) * pageDistance() + lastTurn;
}

Vec2 ListLayout::pageOffset(int page) const
{
	if(isHorizontal())
		return {-scrolledDistance(page), 0};
	return {0, scrolledDistance(page) - scrolledDistance(pageCount())};
}

int ListLayout::nearestPage(Vec2 offset) const
{
	int nearest = 1;
	float shortestDistance = std::numeric_limits<float>::max();
	for(int page = 1; page <= pageCount(); page++) {
		const float distance = pageOffset(page).distance(offset);
		// Between two pages, a horizontal list chooses the later one, and a vertical list the earlier one.
		const bool isNearer = distance < shortestDistance || (distance == shortestDistance && isHorizontal());
		if(isNearer) {
			shortestDistance = distance;
			nearest = page;
		}
	}
	return nearest;
}
