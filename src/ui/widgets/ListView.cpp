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

ListOptions checked(ListOptions it)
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
				 checked(given).direction == DIRECTION_HORIZONTAL ? ScrollDirection::across : ScrollDirection::down),
	  options(checked(given))
{
	setDraggable(options.enable_scroll);
	listenForTaps();
}

ListView::~ListView() = default;

// ---------------------------------------------------------------- positions

float ListView::pitch() const
{
	return (across() ? options.width : options.height) + options.page_gap;
}

int ListView::reach() const
{
	return std::max(1.0f, std::ceil((options.extra_width + options.extra_height) / pitch() + 0.5f));
}

bool ListView::shortEnd() const
{
	return rest() && get_total_page() > 1 && (across() ? options.repeat_y : options.repeat_x) == 1;
}

Size ListView::contentSize() const
{
	const int pages = get_total_page();
	const float whole = std::max(0.0f, pitch() * pages - options.page_gap);
	const Size cell = cellSize();
	if(across())
		return {shortEnd() ? pitch() * (pages - 1) + rest() * cell.width : whole, options.height};
	return {options.width, (shortEnd() ? pitch() * (pages - 1) + rest() * cell.height : whole) + options.extra_height};
}

// The offset that shows a page. In a vertical list, the first page is at the top and has the lowest offset.
Vec2 ListView::pageOffset(int page) const
{
	const int pages = get_total_page();
	const Size cell = cellSize();
	if(across())
		return {shortEnd() && page == pages ? -(page - 2) * pitch() - rest() * cell.width : -(page - 1) * pitch(), 0};
	if(!shortEnd())
		return {0, -(pages - page) * pitch()};
	return {0, page == pages ? 0 : -(pages - page - 1) * pitch() - (rest() * cell.height + options.page_gap)};
}

// The middle of a cell, in the container's coordinates.
Vec2 ListView::place(int index) const
{
	const int page = (index - 1) / perPage() + 1, onPage = (index - 1) % perPage();
	const int column = onPage % options.repeat_x, row = onPage / options.repeat_x;
	const Size cell = cellSize();
	const float x = (column + 0.5f) * cell.width;
	if(across())
		return {x + (page - 1) * pitch(), (options.repeat_y - row - 0.5f) * cell.height + options.extra_height};
	const int rows = shortEnd() && page == get_total_page() ? rest() : options.repeat_y;
	return {x, (rows - row - 0.5f) * cell.height - pageOffset(page).y + options.extra_height};
}

int ListView::get_cur_page_by_contentOffset() const
{
	int nearest = 1;
	float least = std::numeric_limits<float>::max();
	for(int page = 1; page <= get_total_page(); page++) {
		const float away = pageOffset(page).distance(offset());
		if(away < least || (away == least && across())) {
			least = away;
			nearest = page;
		}
	}
	return nearest;
}

// ---------------------------------------------------------------- cells

void ListView::setCount(int rows)
{
	if(rows == count && rows > 0)
		return refresh();
	clear();
	count = rows;
	cells.resize(rows);
	setContentSize(contentSize());
	if(rows == 0)
		return setOffset({}); // otherwise an arrow would point to more rows below
	windowPage = 1;
	create_cells(1, options.create_all_page ? get_total_page() : 1 + reach());
	showPage(1, false);
}

void ListView::clear()
{
	stopActionsWithTag(BUILD);
	for(auto &cell : cells)
		if(cell)
			cell->remove();
	cells.clear();
	pressed = 0;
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
		render(*cell);
		cell->setSelectedBoxVisible(index == selected);
	});
}

ListItem *ListView::get_item(int index) const
{
	return index >= 1 && index <= int(cells.size()) ? cells[index - 1].get() : nullptr;
}

void ListView::create_cells(int fromPage, int toPage)
{
	const int first = (std::max(fromPage, 1) - 1) * perPage() + 1, last = std::min(toPage * perPage(), count);
	int missing = 0;
	for(int index = first; index <= last; index++) {
		if(ListItem *cell = get_item(index))
			cell->setVisible(true);
		else if(options.async_list)
			run(sequence(wait(missing++ * BUILD_INTERVAL), call([=, this] { build(index); })), BUILD);
		else
			build(index);
	}
}

void ListView::build(int index)
{
	if(get_item(index))
		return;
	auto cell = std::make_shared<ListItem>(*this, index, cellSize());
	cells[index - 1] = cell;
	cell->setPosition(place(index));
	container().add(cell);
	render(*cell);
	cell->setSelectedBoxVisible(false);
}

void ListView::remove_page_cells(int page)
{
	if(page < 1)
		return;
	for(int index = (page - 1) * perPage() + 1; index <= std::min(page * perPage(), count); index++)
		if(ListItem *cell = get_item(index))
			cell->setVisible(false);
}

void ListView::render_page_change(int to)
{
	const int from = std::exchange(windowPage, to);
	if(options.create_all_page || from == to)
		return;
	const int step = to - from;
	if(std::abs(step) == 1) {
		remove_page_cells(from - step * reach());
		create_cells(to + step * reach(), to + step * reach());
	} else {
		remove_page_cells(from);
		create_cells(to - reach(), to + reach());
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
	arriveAt(page);
}

void ListView::arriveAt(int page)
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
	const int page = (index + 1) / (across() ? options.repeat_x : options.repeat_y);
	if(page < 1 || page > get_total_page())
		return;
	render_page_change(page);
	curPage = page;
	const Size cell = cellSize();
	if(across())
		setOffset({index > options.repeat_x ? -cell.width : 0, 0});
	else
		setOffset({0, index > options.repeat_y ? -cell.height : 0});
	scrollTo({0, 0}, PAGE_TIME);
}

// ---------------------------------------------------------------- dragging

// Builds the cells that come into view in a list that scrolls freely. If code turns the page, they are built
// beforehand.
void ListView::follow()
{
	if(!options.align_page && !isAutoScrolling() && count > 0)
		render_page_change(get_cur_page_by_contentOffset());
}

void ListView::onOffsetChanged()
{
	ScrollView::onOffsetChanged();
	follow();
	if(scrollHandler)
		scrollHandler();
}

void ListView::onDragBegan()
{
	if(!checking) // otherwise this drag continues the previous one
		dragStart = offset();
	stopActionsWithTag(CHECK);
	checking = false;
}

void ListView::onReleased(bool dragged)
{
	follow(); // the finger may have stopped the list between two pages
	if(dragged)
		checkPage();
	else if(options.align_page && !checking && count > 0 && offset() != pageOffset(curPage))
		scrollTo(pageOffset(curPage), PAGE_TIME);
}

void ListView::checkPage()
{
	checking = true;
	run(sequence(wait(CHECK_DELAY), call([this] {
					 checking = false;
					 check_page_align();
				 })),
		CHECK);
}

void ListView::check_page_align()
{
	if(count == 0)
		return;
	if(!options.align_page) {
		arriveAt(get_cur_page_by_contentOffset());
		if(isGliding())
			checkPage();
		return;
	}
	stopScrolling();
	const Vec2 moved = offset() - dragStart;
	const float forward = across() ? -moved.x : moved.y;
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
										  pressed = (*hit)->get_cell_id();
										  touchBegan = container().worldToLocal(touch.at);
										  return true;
									  },
								  .moved =
									  [this](const Touch &touch) {
										  if(container().worldToLocal(touch.at).distance(touchBegan) > DRAG_SLACK)
											  pressed = 0;
									  },
								  .ended =
									  [this](const Touch &touch) {
										  ListItem *cell = get_item(std::exchange(pressed, 0));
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
	clicked(cell, before, byCode);
}

void ListView::set_selected_item(int index)
{
	if(ListItem *before = get_selected_item(); before && selected != index)
		before->setSelectedBoxVisible(false);
	selected = index;
	refresh_item(index);
}

// ---------------------------------------------------------------- moving in

void ListView::prepareMoveIn()
{
	set_page(1);
	movingIn.clear();
	for(int index = 1; index <= std::min(perPage(), count); index++)
		if(ListItem *cell = get_item(index)) {
			cell->setPosition(place(index) + Vec2{options.width, 0});
			movingIn.push_back(index);
		}
}

void ListView::runActionMoveIn()
{
	double delay = 0;
	for(int index : movingIn) {
		if(ListItem *cell = get_item(index))
			cell->run(sequence(wait(delay), ease(Ease::backOut, moveTo(0.2, place(index)))));
		delay += 0.1;
	}
}
