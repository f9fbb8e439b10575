#include "ui/widgets/ListView.h"
#include "engine/Action.h"
#include "engine/Touch.h"
#include "ui/Redraw.h"
#include <limits>
#include <utility>

namespace {
constexpr double PAGE_TIME = 0.2; // seconds for turning a page
constexpr double CHECK_DELAY = 0.15; // seconds from the end of a drag until the list goes to a page
constexpr double BUILD_INTERVAL = 0.017; // seconds between building two cells of an `async_list`
constexpr float TURNING_DRAG = 40; // shorter drags don't turn the page
constexpr float DRAG_SLACK = 30;
enum ActionTag { CHECK = 7101, BUILD };

ListOptions correctOptions(ListOptions it)
{
	it.width = std::max(1.0f, it.width);
	it.height = std::max(1.0f, it.height);
	it.repeat_x = std::max(1, it.repeat_x);
	it.repeat_y = std::max(1, it.repeat_y);
	if(it.extra_height > 0)
		it.direction = DIRECTION_VERTICAL;
	if(it.extra_width > 0)
		it.direction = DIRECTION_HORIZONTAL;
	if(it.extra_height > 0 || it.extra_width > 0) {
		it.align_page = false;
		it.page_gap = 0;
	}
	return it;
}
}

ListView::ListView(ListOptions given)
	: ScrollView({given.width + given.extra_width, given.height + given.extra_height},
				 correctOptions(given).direction == DIRECTION_HORIZONTAL ? ScrollDirection::across
																		 : ScrollDirection::down),
	  options(correctOptions(given))
{
	setDraggable(options.enable_scroll);
	listenForTaps();
}

ListView::~ListView() = default;

// ---------------------------------------------------------------- positions

float ListView::pageDistance() const
{
	return (isHorizontal() ? options.width : options.height) + options.page_gap;
}

int ListView::pagesInViewPerSide() const
{
	return std::max(1.0f, std::ceil((options.extra_width + options.extra_height) / pageDistance() + 0.5f));
}

bool ListView::isLastPageShorter() const
{
	return cellsOnPartialPage() && get_total_page() > 1 && (isHorizontal() ? options.repeat_y : options.repeat_x) == 1;
}

Size ListView::contentSize() const
{
	const int pages = get_total_page();
	const float whole = std::max(0.0f, pageDistance() * pages - options.page_gap);
	const Size cell = cellSize();
	if(isHorizontal())
		return {isLastPageShorter() ? pageDistance() * (pages - 1) + cellsOnPartialPage() * cell.width : whole,
				options.height};
	return {options.width,
			(isLastPageShorter() ? pageDistance() * (pages - 1) + cellsOnPartialPage() * cell.height : whole) +
				options.extra_height};
}

// The offset that shows a page. In a vertical list, the first page is at the top and has the lowest offset.
Vec2 ListView::pageOffset(int page) const
{
	const int pages = get_total_page();
	const Size cell = cellSize();
	if(isHorizontal())
		return {isLastPageShorter() && page == pages ? -(page - 2) * pageDistance() - cellsOnPartialPage() * cell.width
													 : -(page - 1) * pageDistance(),
				0};
	if(!isLastPageShorter())
		return {0, -(pages - page) * pageDistance()};
	return {0, page == pages
				   ? 0
				   : -(pages - page - 1) * pageDistance() - (cellsOnPartialPage() * cell.height + options.page_gap)};
}

// The middle of a cell, in the container's coordinates.
Vec2 ListView::cellPosition(int index) const
{
	const int page = (index - 1) / cellsPerPage() + 1, onPage = (index - 1) % cellsPerPage();
	const int column = onPage % options.repeat_x, row = onPage / options.repeat_x;
	const Size cell = cellSize();
	const float x = (column + 0.5f) * cell.width;
	if(isHorizontal())
		return {x + (page - 1) * pageDistance(), (options.repeat_y - row - 0.5f) * cell.height + options.extra_height};
	const int rows = isLastPageShorter() && page == get_total_page() ? cellsOnPartialPage() : options.repeat_y;
	return {x, (rows - row - 0.5f) * cell.height - pageOffset(page).y + options.extra_height};
}

int ListView::get_cur_page_by_contentOffset() const
{
	int nearest = 1;
	float least = std::numeric_limits<float>::max();
	for(int page = 1; page <= get_total_page(); page++) {
		const float away = pageOffset(page).distance(offset());
		if(away < least || (away == least && isHorizontal())) {
			least = away;
			nearest = page;
		}
	}
	return nearest;
}

// ---------------------------------------------------------------- cells

void ListView::setRowCount(int rowCount)
{
	if(rowCount == count && rowCount > 0)
		return refresh();
	clear();
	count = rowCount;
	cells.resize(rowCount);
	setContentSize(contentSize());
	if(rowCount == 0)
		return setOffset({}); // otherwise an arrow would point to more rows below
	windowPage = 1;
	create_cells(1, options.create_all_page ? get_total_page() : 1 + pagesInViewPerSide());
	showPage(1, false);
}

void ListView::clear()
{
	stopActionsWithTag(BUILD);
	for(auto &cell : cells)
		if(cell)
			cell->remove();
	cells.clear();
	pressedIndex = 0;
}

void ListView::refresh()
{
	for(int index = 1; index <= count; index++)
		refresh_item(index);
}

void ListView::refresh_item(int index)
{
	ListItem *cell = get_item(index);
	if(!cell)
		return;
	redraw(*cell, [=, this] {
		cell->clear();
		renderCell(*cell);
		cell->setSelectedBoxVisible(index == selected);
	});
}

ListItem *ListView::get_item(int index) const
{
	return index >= 1 && index <= int(cells.size()) ? cells[index - 1].get() : nullptr;
}

void ListView::create_cells(int fromPage, int toPage)
{
	const int first = (std::max(fromPage, 1) - 1) * cellsPerPage() + 1, last = std::min(toPage * cellsPerPage(), count);
	int missing = 0;
	for(int index = first; index <= last; index++) {
		if(ListItem *cell = get_item(index))
			cell->setVisible(true);
		else if(options.async_list)
			run(sequence(wait(missing++ * BUILD_INTERVAL), call([=, this] { buildCell(index); })), BUILD);
		else
			buildCell(index);
	}
}

void ListView::buildCell(int index)
{
	if(get_item(index))
		return;
	auto cell = std::make_shared<ListItem>(*this, index, cellSize());
	cells[index - 1] = cell;
	cell->setPosition(cellPosition(index));
	container().add(cell);
	renderCell(*cell);
	cell->setSelectedBoxVisible(false);
}

void ListView::remove_page_cells(int page)
{
	if(page < 1)
		return;
	for(int index = (page - 1) * cellsPerPage() + 1; index <= std::min(page * cellsPerPage(), count); index++)
		if(ListItem *cell = get_item(index))
			cell->setVisible(false);
}

void ListView::render_page_change(int newPage)
{
	const int from = std::exchange(windowPage, newPage);
	if(options.create_all_page || from == newPage)
		return;
	const int step = newPage - from;
	if(std::abs(step) == 1) {
		remove_page_cells(from - step * pagesInViewPerSide());
		create_cells(newPage + step * pagesInViewPerSide(), newPage + step * pagesInViewPerSide());
	} else {
		remove_page_cells(from);
		create_cells(newPage - pagesInViewPerSide(), newPage + pagesInViewPerSide());
	}
}

// ---------------------------------------------------------------- pages

void ListView::set_page(int page, bool animated)
{
	if(page < 1 || page > get_total_page() || (options.align_page && page == curPage))
		return;
	showPage(page, animated);
}

void ListView::showPage(int page, bool animated)
{
	render_page_change(page);
	if(animated)
		scrollTo(pageOffset(page), PAGE_TIME);
	else
		setOffset(pageOffset(page));
	setCurrentPage(page);
}

void ListView::setCurrentPage(int page)
{
	const int before = std::exchange(curPage, page);
	if(before != page && before != -1 && pageChangeHandler)
		pageChangeHandler(page);
}

void ListView::next_page()
{
	if(curPage < get_total_page())
		set_page(curPage + 1, true);
}

void ListView::prev_page()
{
	if(curPage > 1)
		set_page(curPage - 1, true);
}

void ListView::scroll_to_item(int index)
{
	const int page = (index + 1) / (isHorizontal() ? options.repeat_x : options.repeat_y);
	if(page < 1 || page > get_total_page())
		return;
	render_page_change(page);
	curPage = page;
	const Size cell = cellSize();
	if(isHorizontal())
		setOffset({index > options.repeat_x ? -cell.width : 0, 0});
	else
		setOffset({0, index > options.repeat_y ? -cell.height : 0});
	scrollTo({0, 0}, PAGE_TIME);
}

// ---------------------------------------------------------------- dragging

// In a list that scrolls freely, builds the cells that come into view. While the list moves to a page by itself, there
// is nothing to build: the cells of that page were built before it started to move.
void ListView::buildCellsInView()
{
	if(!options.align_page && !isAutoScrolling() && count > 0)
		render_page_change(get_cur_page_by_contentOffset());
}

void ListView::onOffsetChanged()
{
	ScrollView::onOffsetChanged();
	buildCellsInView();
	if(scrollHandler)
		scrollHandler();
}

void ListView::onDragBegan()
{
	if(!isAlignPending) // otherwise this drag continues the previous one
		dragStart = offset();
	stopActionsWithTag(CHECK);
	isAlignPending = false;
}

void ListView::onReleased(bool dragged)
{
	buildCellsInView(); // the finger may have stopped the list between two pages
	if(dragged)
		alignPageLater();
	else if(options.align_page && !isAlignPending && count > 0 && offset() != pageOffset(curPage))
		scrollTo(pageOffset(curPage), PAGE_TIME);
}

void ListView::alignPageLater()
{
	isAlignPending = true;
	run(sequence(wait(CHECK_DELAY), call([this] {
					 isAlignPending = false;
					 check_page_align();
				 })),
		CHECK);
}

void ListView::check_page_align()
{
	if(count == 0)
		return;
	if(!options.align_page) {
		setCurrentPage(get_cur_page_by_contentOffset());
		if(isGliding())
			alignPageLater();
		return;
	}
	stopScrolling();
	const Vec2 moved = offset() - dragStart;
	const float forward = isHorizontal() ? -moved.x : moved.y;
	if(std::abs(forward) <= TURNING_DRAG)
		return setOffset(pageOffset(curPage));
	const int page = std::clamp(curPage + (forward > 0 ? 1 : -1), 1, get_total_page());
	if(page == curPage)
		scrollTo(pageOffset(page), PAGE_TIME); // scrolls back from beyond the end
	else
		set_page(page, true);
}

// ---------------------------------------------------------------- taps

void ListView::listenForTaps()
{
	container().addTouchListener({.began =
									  [this](const Touch &touch) {
										  if(!options.enable_click)
											  return false;
										  const auto hit = std::find_if(cells.begin(), cells.end(), [&](auto &cell) {
											  return cell && cell->canBeTouchedAt(touch.at);
										  });
										  if(hit == cells.end())
											  return false;
										  pressedIndex = (*hit)->get_cell_id();
										  touchBegan = container().worldToLocal(touch.at);
										  return true;
									  },
								  .moved =
									  [this](const Touch &touch) {
										  if(container().worldToLocal(touch.at).distance(touchBegan) > DRAG_SLACK)
											  pressedIndex = 0;
									  },
								  .ended =
									  [this](const Touch &touch) {
										  ListItem *cell = get_item(std::exchange(pressedIndex, 0));
										  if(cell && !touch.cancelled && !wasDragged() &&
											 container().worldToLocal(touch.at).distance(touchBegan) < DRAG_SLACK)
											  cell->onClick(false);
									  },
								  .swallows = false});
}

void ListView::click_item(int index, bool byCode)
{
	if(ListItem *cell = get_item(index))
		onClick(*cell, byCode);
}

void ListView::onClick(ListItem &cell, bool byCode)
{
	ListItem *before = get_selected_item();
	if(before)
		before->setSelectedBoxVisible(false);
	cell.setSelectedBoxVisible(true);
	selected = cell.get_cell_id();
	onCellClicked(cell, before, byCode);
}

void ListView::set_selected_item(int index)
{
	if(ListItem *before = get_selected_item(); before && selected != index)
		before->setSelectedBoxVisible(false);
	selected = index;
	refresh_item(index);
}

// ---------------------------------------------------------------- sliding in the cells

void ListView::prepareMoveIn()
{
	set_page(1);
	cellsMovingIn.clear();
	for(int index = 1; index <= std::min(cellsPerPage(), count); index++)
		if(ListItem *cell = get_item(index)) {
			cell->setPosition(cellPosition(index) + Vec2{options.width, 0});
			cellsMovingIn.push_back(index);
		}
}

void ListView::runActionMoveIn()
{
	double delay = 0;
	for(int index : cellsMovingIn) {
		if(ListItem *cell = get_item(index))
			cell->run(sequence(wait(delay), ease(Ease::backOut, moveTo(0.2, cellPosition(index)))));
		delay += 0.1;
	}
}
