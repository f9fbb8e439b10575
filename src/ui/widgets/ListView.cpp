#include "ui/widgets/ListView.h"
#include "engine/Action.h"
#include "engine/Touch.h"
#include "ui/Redraw.h"
#include <utility>

namespace {
constexpr bool ANIMATED = true; // for changing the page
constexpr double PAGE_TURN_SECONDS = 0.2;
constexpr double PAGE_CHECK_DELAY = 0.15; // seconds from the end of a drag until the list determines its page
constexpr double BUILD_INTERVAL = 0.017; // seconds between building two cells of an `async_list`
constexpr float MIN_PAGE_DRAG = 40; // shorter drags don't turn the page
constexpr float MAX_TAP_MOVEMENT = 30; // a finger that moves farther doesn't tap a cell
enum ActionTag { PAGE_CHECK_TAG = 7101, BUILD_TAG };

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
	  options(correctOptions(given)), layout(options)
{
	setDraggable(options.enable_scroll);
	listenForTaps();
}

ListView::~ListView() = default;

// ---------------------------------------------------------------- cells

void ListView::setRowCount(int rowCount)
{
	if(rowCount == get_total_cell() && rowCount > 0)
		return refresh();

	clear();
	layout = ListLayout(options, rowCount);
	cells.resize(rowCount);
	setContentSize(layout.contentSize());
	if(rowCount == 0)
		return setOffset({}); // otherwise an arrow would point to more rows below

	windowPage = 1;
	create_cells(1, options.create_all_page ? get_total_page() : 1 + layout.pagesInViewPerSide());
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
	for(int index = 1; index <= get_total_cell(); index++)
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
	int missingCells = 0;
	for(int index = layout.firstCell(fromPage); index <= layout.lastCell(toPage); index++) {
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

	auto cell = std::make_shared<ListItem>(*this, index, layout.cellSize());
	cells[index - 1] = cell;
	cell->setPosition(layout.cellPosition(index));
	container().add(cell);

	renderCell(*cell);
	// `selected` may come from earlier rows, so a new cell isn't marked until the screen selects or refreshes it.
	cell->setSelectedBoxVisible(false);
}

void ListView::remove_page_cells(int page)
{
	for(int index = layout.firstCell(page); index <= layout.lastCell(page); index++)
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
		remove_page_cells(oldPage - step * layout.pagesInViewPerSide());
		const int enteringPage = newPage + step * layout.pagesInViewPerSide();
		create_cells(enteringPage, enteringPage);
	} else { // a jump; other pages may stay visible, since the list shows only the cells inside its frame
		remove_page_cells(oldPage);
		create_cells(newPage - layout.pagesInViewPerSide(), newPage + layout.pagesInViewPerSide());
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
		scrollTo(layout.pageOffset(page), PAGE_TURN_SECONDS);
	else
		setOffset(layout.pageOffset(page));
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
	const int page = (index + 1) / (layout.isHorizontal() ? options.repeat_x : options.repeat_y);
	if(page < 1 || page > get_total_page())
		return;
	render_page_change(page);
	curPage = page;

	// One cell before the end of the movement, which is always offset 0.
	const Size cell = layout.cellSize();
	if(layout.isHorizontal())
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
	if(!options.align_page && !isAutoScrolling() && get_total_cell() > 0)
		render_page_change(layout.nearestPage(offset()));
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
	if(!isPageCheckPending) // otherwise this drag continues the previous one
		dragStart = offset();
	stopActionsWithTag(PAGE_CHECK_TAG);
	isPageCheckPending = false;
}

void ListView::onReleased(bool dragged)
{
	buildCellsInView(); // the finger may have stopped the list between two pages
	if(dragged)
		return checkPageLater();

	const bool mustAlign = options.align_page && !isPageCheckPending && get_total_cell() > 0;
	if(mustAlign && offset() != layout.pageOffset(curPage))
		scrollTo(layout.pageOffset(curPage), PAGE_TURN_SECONDS);
}

void ListView::checkPageLater()
{
	isPageCheckPending = true;
	auto check = call([this] {
		isPageCheckPending = false;
		check_page_align();
	});
	run(sequence(wait(PAGE_CHECK_DELAY), std::move(check)), PAGE_CHECK_TAG);
}

void ListView::check_page_align()
{
	if(get_total_cell() == 0)
		return;
	if(options.align_page)
		alignPage();
	else
		updateCurrentPage();
}

// For a list that scrolls freely. Checks again later if the list hasn't stopped yet.
void ListView::updateCurrentPage()
{
	setCurrentPage(layout.nearestPage(offset()));
	if(isGliding())
		checkPageLater();
}

// Turns the page after a long drag, and returns to the current page after a short one.
void ListView::alignPage()
{
	stopScrolling();
	const Vec2 dragged = offset() - dragStart;
	const float draggedForward = layout.isHorizontal() ? -dragged.x : dragged.y;
	if(std::abs(draggedForward) <= MIN_PAGE_DRAG)
		return setOffset(layout.pageOffset(curPage));

	const int page = std::clamp(curPage + (draggedForward > 0 ? 1 : -1), 1, get_total_page());
	if(page == curPage)
		scrollTo(layout.pageOffset(page), PAGE_TURN_SECONDS); // scrolls back from beyond the end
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
	for(int index = 1; index <= layout.lastCell(1); index++)
		if(ListItem *cell = get_item(index)) {
			cell->setPosition(layout.cellPosition(index) + Vec2{options.width, 0});
			cellsMovingIn.push_back(index);
		}
}

void ListView::runActionMoveIn()
{
	constexpr double SLIDE_SECONDS = 0.2, DELAY_PER_CELL = 0.1;
	double delay = 0;
	for(int index : cellsMovingIn) {
		if(ListItem *cell = get_item(index)) {
			auto slideIn = ease(Ease::backOut, moveTo(SLIDE_SECONDS, layout.cellPosition(index)));
			cell->run(sequence(wait(delay), std::move(slideIn)));
		}
		delay += DELAY_PER_CELL;
	}
}
