#include "ui/widgets/ListView.h"
#include "engine/Action.h"
#include "engine/Touch.h"
#include "ui/Redraw.h"
#include <limits>
#include <utility>

namespace {
constexpr bool ANIMATED = true; // for changing the page
constexpr double PAGE_TURN_SECONDS = 0.2;
constexpr double ALIGN_DELAY = 0.15; // seconds from the end of a drag until the list goes to a page
constexpr double BUILD_INTERVAL = 0.017; // seconds between building two cells of an `async_list`
constexpr float MIN_PAGE_DRAG = 40; // shorter drags don't turn the page
constexpr float MAX_TAP_MOVEMENT = 30; // a finger that moves farther doesn't tap a cell
enum ActionTag { ALIGN_TAG = 7101, BUILD_TAG };

ListOptions correctOptions(ListOptions options)
{
	options.width = std::max(1.0f, options.width);
	options.height = std::max(1.0f, options.height);
	options.repeat_x = std::max(1, options.repeat_x);
	options.repeat_y = std::max(1, options.repeat_y);

	if(options.extra_height > 0)
		options.direction = DIRECTION_VERTICAL;
	if(options.extra_width > 0)
		options.direction = DIRECTION_HORIZONTAL;

	const bool scrollsFreely = options.extra_height > 0 || options.extra_width > 0;
	if(scrollsFreely) {
		options.align_page = false;
		options.page_gap = 0;
	}
	return options;
}

ScrollView::ScrollDirection getScrollDirection(const ListOptions &options)
{
	using enum ScrollView::ScrollDirection;
	return correctOptions(options).direction == DIRECTION_HORIZONTAL ? across : down;
}
}

ListView::ListView(ListOptions given)
	: ScrollView({given.width + given.extra_width, given.height + given.extra_height}, getScrollDirection(given)),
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
	const float extraPages = (options.extra_width + options.extra_height) / pageDistance();
	return std::max(1.0f, std::ceil(extraPages + 0.5f));
}

bool ListView::isLastPageShorter() const
{
	const int cellsAcross = isHorizontal() ? options.repeat_y : options.repeat_x;
	return cellsOnPartialPage() && get_total_page() > 1 && cellsAcross == 1;
}

Size ListView::contentSize() const
{
	const int pages = get_total_page();
	const Size cell = cellSize();

	// In the direction in which the pages follow each other.
	float length = std::max(0.0f, pageDistance() * pages - options.page_gap);
	if(isLastPageShorter()) {
		const float cellLength = isHorizontal() ? cell.width : cell.height;
		length = pageDistance() * (pages - 1) + cellsOnPartialPage() * cellLength;
	}

	if(isHorizontal())
		return {length, options.height};
	return {options.width, length + options.extra_height};
}

// The offset that shows a page. In a vertical list, the first page is at the top and has the lowest offset.
Vec2 ListView::pageOffset(int page) const
{
	const int pages = get_total_page();
	const bool isLastPage = page == pages;
	const Size cell = cellSize();

	if(isHorizontal()) {
		// Turning to a shorter last page moves the list by its cells only, so the view stays full.
		if(isLastPageShorter() && isLastPage)
			return {-(page - 2) * pageDistance() - cellsOnPartialPage() * cell.width, 0};
		return {-(page - 1) * pageDistance(), 0};
	}

	if(!isLastPageShorter())
		return {0, -(pages - page) * pageDistance()};
	if(isLastPage)
		return {0, 0};
	const float lastPageDistance = cellsOnPartialPage() * cell.height + options.page_gap;
	return {0, -(pages - page - 1) * pageDistance() - lastPageDistance};
}

// The middle of a cell, in the container's coordinates.
Vec2 ListView::cellPosition(int index) const
{
	const int page = (index - 1) / cellsPerPage() + 1;
	const int cellOnPage = (index - 1) % cellsPerPage(); // from 0
	const int column = cellOnPage % options.repeat_x, row = cellOnPage / options.repeat_x;
	const Size cell = cellSize();

	const float x = (column + 0.5f) * cell.width;
	if(isHorizontal())
		return {x + (page - 1) * pageDistance(), (options.repeat_y - row - 0.5f) * cell.height + options.extra_height};

	const bool isPageShorter = isLastPageShorter() && page == get_total_page();
	const int rows = isPageShorter ? cellsOnPartialPage() : options.repeat_y;
	return {x, (rows - row - 0.5f) * cell.height - pageOffset(page).y + options.extra_height};
}

int ListView::get_cur_page_by_contentOffset() const
{
	int nearestPage = 1;
	float shortestDistance = std::numeric_limits<float>::max();
	for(int page = 1; page <= get_total_page(); page++) {
		const float distance = pageOffset(page).distance(offset());
		// Between two pages, a horizontal list chooses the later one, and a vertical list the earlier one.
		const bool isNearer = distance < shortestDistance || (distance == shortestDistance && isHorizontal());
		if(isNearer) {
			shortestDistance = distance;
			nearestPage = page;
		}
	}
	return nearestPage;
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
	showPage(1, !ANIMATED);
}

void ListView::clear()
{
	stopActionsWithTag(BUILD_TAG);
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
	const int firstIndex = (std::max(fromPage, 1) - 1) * cellsPerPage() + 1;
	const int lastIndex = std::min(toPage * cellsPerPage(), count);

	int missingCells = 0;
	for(int index = firstIndex; index <= lastIndex; index++) {
		if(ListItem *cell = get_item(index)) {
			cell->setVisible(true);
		} else if(options.async_list) {
			const double delay = missingCells * BUILD_INTERVAL;
			run(sequence(wait(delay), call([=, this] { buildCell(index); })), BUILD_TAG);
			missingCells++;
		} else {
			buildCell(index);
		}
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
	const int firstIndex = (page - 1) * cellsPerPage() + 1;
	for(int index = firstIndex; index <= std::min(page * cellsPerPage(), count); index++)
		if(ListItem *cell = get_item(index))
			cell->setVisible(false);
}

void ListView::render_page_change(int newPage)
{
	const int oldPage = windowPage;
	windowPage = newPage;
	if(options.create_all_page || newPage == oldPage)
		return;

	const int step = newPage - oldPage;
	const bool isNeighbour = std::abs(step) == 1;
	if(isNeighbour) { // one page leaves the window, and another one enters it
		remove_page_cells(oldPage - step * pagesInViewPerSide());
		const int enteringPage = newPage + step * pagesInViewPerSide();
		create_cells(enteringPage, enteringPage);
	} else {
		remove_page_cells(oldPage);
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
		scrollTo(pageOffset(page), PAGE_TURN_SECONDS);
	else
		setOffset(pageOffset(page));
	setCurrentPage(page);
}

void ListView::setCurrentPage(int page)
{
	const int oldPage = curPage;
	curPage = page;
	const bool isFirstShown = oldPage == -1;
	if(page != oldPage && !isFirstShown && pageChangeHandler)
		pageChangeHandler(page);
}

void ListView::next_page()
{
	if(curPage < get_total_page())
		set_page(curPage + 1, ANIMATED);
}

void ListView::prev_page()
{
	if(curPage > 1)
		set_page(curPage - 1, ANIMATED);
}

void ListView::scroll_to_item(int index)
{
	const int page = (index + 1) / (isHorizontal() ? options.repeat_x : options.repeat_y);
	if(page < 1 || page > get_total_page())
		return;
	render_page_change(page);
	curPage = page;

	// The list jumps by one cell at most, and then scrolls to offset 0: the first cell of a horizontal list, but the
	// last one of a vertical list. So in a vertical list, this is only useful for the last cell.
	const Size cell = cellSize();
	if(isHorizontal())
		setOffset({index > options.repeat_x ? -cell.width : 0, 0});
	else
		setOffset({0, index > options.repeat_y ? -cell.height : 0});
	scrollTo({0, 0}, PAGE_TURN_SECONDS);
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
	stopActionsWithTag(ALIGN_TAG);
	isAlignPending = false;
}

void ListView::onReleased(bool dragged)
{
	buildCellsInView(); // the finger may have stopped the list between two pages
	if(dragged)
		return alignPageLater();

	const bool mustAlign = options.align_page && !isAlignPending && count > 0;
	if(mustAlign && offset() != pageOffset(curPage))
		scrollTo(pageOffset(curPage), PAGE_TURN_SECONDS);
}

void ListView::alignPageLater()
{
	isAlignPending = true;
	auto align = call([this] {
		isAlignPending = false;
		check_page_align();
	});
	run(sequence(wait(ALIGN_DELAY), std::move(align)), ALIGN_TAG);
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
	const Vec2 dragged = offset() - dragStart;
	const float draggedForward = isHorizontal() ? -dragged.x : dragged.y;
	if(std::abs(draggedForward) <= MIN_PAGE_DRAG)
		return setOffset(pageOffset(curPage));

	const int page = std::clamp(curPage + (draggedForward > 0 ? 1 : -1), 1, get_total_page());
	if(page == curPage)
		scrollTo(pageOffset(page), PAGE_TURN_SECONDS); // scrolls back from beyond the end
	else
		set_page(page, ANIMATED);
}

// ---------------------------------------------------------------- taps

void ListView::listenForTaps()
{
	const auto distanceMoved = [this](const Touch &touch) {
		return container().worldToLocal(touch.at).distance(touchBegan);
	};

	const auto began = [this](const Touch &touch) {
		if(!options.enable_click)
			return false;
		const auto isTouched = [&](auto &cell) { return cell && cell->canBeTouchedAt(touch.at); };
		const auto touchedCell = std::find_if(cells.begin(), cells.end(), isTouched);
		if(touchedCell == cells.end())
			return false;
		pressedIndex = (*touchedCell)->get_cell_id();
		touchBegan = container().worldToLocal(touch.at);
		return true;
	};

	const auto moved = [=, this](const Touch &touch) {
		if(distanceMoved(touch) > MAX_TAP_MOVEMENT)
			pressedIndex = 0;
	};

	const auto ended = [=, this](const Touch &touch) {
		ListItem *cell = get_item(pressedIndex);
		pressedIndex = 0;
		const bool isTap = !touch.cancelled && !wasDragged() && distanceMoved(touch) < MAX_TAP_MOVEMENT;
		if(cell && isTap)
			cell->onClick(false);
	};

	container().addTouchListener({.began = began, .moved = moved, .ended = ended, .swallows = false});
}

void ListView::click_item(int index, bool byCode)
{
	if(ListItem *cell = get_item(index))
		onClick(*cell, byCode);
}

void ListView::onClick(ListItem &cell, bool byCode)
{
	ListItem *previousCell = get_selected_item();
	if(previousCell)
		previousCell->setSelectedBoxVisible(false);
	cell.setSelectedBoxVisible(true);
	selected = cell.get_cell_id();
	onCellClicked(cell, previousCell, byCode);
}

void ListView::set_selected_item(int index)
{
	ListItem *previousCell = get_selected_item();
	if(previousCell && selected != index)
		previousCell->setSelectedBoxVisible(false);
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
	constexpr double SLIDE_SECONDS = 0.2, DELAY_PER_CELL = 0.1;
	double delay = 0;
	for(int index : cellsMovingIn) {
		if(ListItem *cell = get_item(index)) {
			auto slideIn = ease(Ease::backOut, moveTo(SLIDE_SECONDS, cellPosition(index)));
			cell->run(sequence(wait(delay), std::move(slideIn)));
		}
		delay += DELAY_PER_CELL;
	}
}
