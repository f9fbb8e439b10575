/*
 * Shows a bag as a scrolling grid of cells and keeps it current while the bag changes.
 * get_goods_list turns the bag and the chosen filter into one row per cell, the list draws each
 * row with renderCell, and taps go through onClickCell to the screen's callback or to the unlock
 * question. Events from the bag refresh one cell, the whole grid or just the marks, whichever is
 * enough. The bag behind the grid can be replaced through the options, except that the built-in
 * filters read PackController. destroy ends the subscriptions, so it must run before the grid goes
 * away.
 */
#include "features/pack/PackUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "features/equip/EquipEvents.h"
#include "features/pack/PackEvents.h"
#include "features/pack/PackMarks.h"
#include "ui/AlertManager.h"
#include "ui/Icons.h"
#include "ui/widgets/ScrollBar.h"

namespace {
constexpr float CELL_DISTANCE = 88;
constexpr int ROWS_PER_PAGE = 5;
constexpr float PAGE_HEIGHT = ROWS_PER_PAGE * CELL_DISTANCE;
constexpr const char *ICON_NAME = "icon";

// The filters in the order of their buttons. The buttons for equipment and for mount goods share a place, so only one
// of them is visible.
constexpr int FILTERS[] = {PackFilter::eFilterAll, PackFilter::eFilterEquip, PackFilter::eFilterMountGoods,
						   PackFilter::eFilterStone, PackFilter::eFilterOther};

// Tabs count from 1 in the order of FILTERS, which isn't the order of the enum: eFilterMountGoods
// has the value 5 but is tab 3.
int getFilterTab(int filter)
{
	return std::find(std::begin(FILTERS), std::end(FILTERS), filter) - std::begin(FILTERS) + 1;
}

// Reached through the<ChosenFilter>(), so it isn't tied to one grid. Creating a PackUI sets the
// filter back to eFilterAll, and another grid that is still open follows at its next refresh.
struct ChosenFilter {
	int filter = PackFilter::eFilterAll;
	std::function<std::vector<DATA_GOODS_BRIEF>()> custom;
};

// The rows hold copies, so they don't point into the bag, whose entries can change or vanish
// before the next refresh.
std::vector<DATA_GOODS_BRIEF> copyItems(const std::vector<const DATA_GOODS_BRIEF *> &items)
{
	std::vector<DATA_GOODS_BRIEF> copies;
	for(auto *item : items)
		copies.push_back(*item);
	return copies;
}

std::vector<DATA_GOODS_BRIEF> listFilteredItems(const ChosenFilter &chosen)
{
	const auto &pack = the<PackController>();
	switch(chosen.filter) {
	case PackFilter::eFilterEquip: return copyItems(pack.getGoodsListByType(GoodType::eEquip));
	case PackFilter::eFilterStone: return copyItems(pack.getGoodsListByType(GoodType::eStone));
	case PackFilter::eFilterOther: return copyItems(pack.getOtherGoodsList());
	case PackFilter::eFilterMountGoods: return copyItems(pack.getGoodsListByType(GoodType::eMountGoods));
	case PackFilter::eFilterCustom: return chosen.custom ? chosen.custom() : std::vector<DATA_GOODS_BRIEF>();
	// eFilterAll doesn't get here, because get_goods_list handles it itself to keep the gaps
	// between items.
	default: return {};
	}
}

std::shared_ptr<Icon> createItemIcon(const DATA_GOODS_BRIEF &item, const GoodsRow *goods)
{
	const bool isEquipment = goods && (goods->type == GoodType::eEquip || goods->type == GoodType::eMountEquip);
	std::shared_ptr<Icon> icon;
	// The strengthen step is part of equip_info, so equipment that comes without it gets the plain
	// goods icon.
	if(isEquipment && item.equip_info)
		icon = createEquipIcon(item.goods_id, item.equip_info->strengthen_step);
	else
		icon = createGoodIcon(item.goods_id);
	icon->name = ICON_NAME;

	// Goods that can't be stacked show no number, not even 1.
	const bool isStackable = goods && goods->max_overlap > 0;
	if(isStackable)
		icon->addCornerText(std::to_string(item.num), Color::WHITE, 1, -1);
	return icon;
}
}

PackUI::PackUI(PackOptions givenOptions) : options(std::move(givenOptions))
{
	auto &pack = the<PackController>();
	// The defaults must be in place before initCells, since drawing a cell asks for the number of
	// unlocked cells.
	if(!options.getUnlockCellNum)
		options.getUnlockCellNum = [&pack] { return pack.get_cell_num(); };
	if(!options.unlockCell)
		options.unlockCell = [&pack](int additionalCells) { pack.unlockGrid(additionalCells); };
	if(!options.packBag)
		options.packBag = [&pack] { pack.packBag(); };

	the<ChosenFilter>().filter = PackFilter::eFilterAll;
	layout = Layout::load("ui/pack", {}, {options.columns * CELL_DISTANCE, PAGE_HEIGHT});
	layout->setHandler("menuItemPackBagClick", [this](int, Node &) { options.packBag(); });
	add(layout->root());
	initCells();
	initFilters();

	// Subscribed last, when the list that the handlers refresh exists. The handlers capture this,
	// which is why destroy has to cancel them.
	cellChange =
		the<Event>().Register(ON_PACK_CELL_UPDATE, [this](const DATA_GOODS_BRIEF &item) { refreshPackCell(item); });
	bagChange = the<Event>().Register(ON_PACK_UPDATE, [this] { refreshInNextFrame(); });
	wornChange = the<Event>().Register(ON_EQUIP_INFO_UPDATE, [this] { refreshItemMarks(); });
}

void PackUI::initFilters()
{
	std::vector<MenuItem *> buttons;
	// Buttons are named after the filter's value, not its place: the third one is btnTab5.
	for(int filter : FILTERS)
		buttons.push_back(&layout->node<MenuItem>("btnTab" + std::to_string(filter)));
	filters = Tab({.items = buttons, .clickHandler = [this](int tab, int) {
					   the<ChosenFilter>().filter = FILTERS[tab - 1];
					   refreshPack();
					   cells->set_page(1);
					   alignTop();
				   }});
	setAlternativeFilter(PackFilter::eFilterEquip, PackFilter::eFilterMountGoods);
}

void PackUI::initCells()
{
	cells = &List<Row>::createIn(
		layout->node("nodePackCell"),
		{.repeat_x = options.columns, .repeat_y = ROWS_PER_PAGE, .direction = DIRECTION_VERTICAL, .async_list = true});
	cells->renderItemHandler = [this](ListItem &cell, const Row &good) { renderCell(cell, good); };
	cells->clickItemHandler = [this](const Row &good, ListTap tap) { onClickCell(tap.cell, good); };

	const Size view = cells->viewSize();
	scrollBar = &layout->node("scrollbar").addNew<ScrollBar>(view, view, DIRECTION_VERTICAL);
	refreshPack();
	cells->scrollHandler = [this] {
		// The offset runs from -scrollRange at the top to 0 at the bottom, so the bar gets 1 at
		// the top and 0 at the bottom. If all rows fit, the range is 0 and must not be a divisor.
		const float scrollRange = getScrollRange();
		scrollBar->slideTo(scrollRange > 0 ? -cells->offset().y / scrollRange : 0);
	};
	setViewSize(options.height);
}

void PackUI::onFilterClick(int filter)
{
	filters.set_cur_tab(getFilterTab(filter), true);
}

void PackUI::setAlternativeFilter(int shownFilter, int hiddenFilter)
{
	filters.set_tab_visible(getFilterTab(shownFilter), true);
	filters.set_tab_visible(getFilterTab(hiddenFilter), false);
}

void PackUI::setFilterVisible(bool visible)
{
	layout->node("filter").setVisible(visible);
}

void PackUI::hideTidyButton()
{
	layout->node("btnPackBag").setVisible(false);
}

void PackUI::setCustomFilter(std::function<std::vector<DATA_GOODS_BRIEF>()> listItems)
{
	the<ChosenFilter>() = {PackFilter::eFilterCustom, std::move(listItems)};
	refreshPack();
}

void PackUI::setViewSize(float height)
{
	// The grid grows upwards from its lower edge, so a lower view has to be raised to keep its
	// upper edge at 440. A height of 352 gives a lower edge of 88, and the bar's middle is at 88 +
	// 176 = 264.
	const float lowerEdge = PAGE_HEIGHT - height;
	const Size view{cells->viewSize().width, height};
	cells->setViewSize(view);
	cells->setY(lowerEdge);
	scrollBar->changeSize(view, cells->container().size());
	scrollBar->setY(lowerEdge + height / 2);
	alignTop();
}

void PackUI::alignTop()
{
	// With 300 cells in 4 columns, 75 rows are 6600 high. In a view of 440, the first row shows at
	// an offset of -6160.
	cells->setOffset({0, -getScrollRange()});
}

float PackUI::getScrollRange() const
{
	return cells->container().size().height - cells->viewSize().height;
}

// The number of cells never changes, so the scroll position stays.
void PackUI::refreshPack()
{
	isRefreshPending = false;
	cells->set_data(get_goods_list());
}

// Refreshes in the next frame, since many items may change at once.
void PackUI::refreshInNextFrame()
{
	if(isRefreshPending)
		return;
	// The flag keeps further changes in this frame from adding callbacks. The callback stops
	// itself on its first call, and refreshPack clears the flag for the next change.
	isRefreshPending = true;
	everyFrame([this](double) {
		stopEveryFrameCallback();
		refreshPack();
	});
}

std::vector<PackUI::Row> PackUI::get_goods_list() const
{
	std::vector<Row> rows(options.cells);
	if(the<ChosenFilter>().filter == PackFilter::eFilterAll) {
		// Without a filter, each item stays at its place in the bag: cell 7 fills rows[6], and
		// gaps remain empty rows. Cells beyond the grid are left out.
		for(auto &[cell, item] : the<PackController>().getGoodsList()) {
			if(cell >= 1 && cell <= int(rows.size()))
				rows[cell - 1] = item;
		}
		return rows;
	}

	const auto items = listFilteredItems(the<ChosenFilter>());
	// Filtered items close up from the first cell. Items beyond the last cell are cut off, and the
	// remaining rows stay empty.
	std::copy_n(items.begin(), std::min(items.size(), rows.size()), rows.begin());
	return rows;
}

void PackUI::refreshPackCell(const DATA_GOODS_BRIEF &item)
{
	// Only without a filter does the cell number equal the position in the list. Otherwise an item
	// that comes or goes shifts those after it, so the whole list is rebuilt.
	if(the<ChosenFilter>().filter == PackFilter::eFilterAll)
		cells->refresh_item(item.cell, item.num > 0 ? Row(item) : Row());
	else
		refreshInNextFrame();
}

void PackUI::refreshItemMarks()
{
	// Called when worn equipment changes: the items stay the same, but their comparison with it
	// doesn't, so the icons are kept.
	const auto rows = cells->get_data();
	const int usedCells = std::min<int>(options.getUnlockCellNum(), rows.size());
	for(int position = 1; position <= usedCells; position++) {
		ListItem *cell = cells->get_item(position);
		// renderCell adds an icon only for an item, so a found icon also tells that the row isn't
		// empty.
		Icon *icon = cell ? cell->find<Icon>(ICON_NAME) : nullptr;
		if(icon)
			updateItemMarks(*cell, *rows[position - 1], *icon);
	}
}

void PackUI::renderCell(ListItem &cell, const Row &good)
{
	const bool isLocked = cell.get_cell_id() > options.getUnlockCellNum();
	cell.addNew<Sprite>(isLocked ? "common_suotodi.png" : "common_tubiaokuang.png");
	if(!isLocked && good && good->num > 0) {
		const GoodsRow *goods = the<GoodsCfg>().get(good->goods_id);
		const auto icon = createItemIcon(*good, goods);
		cell.name = goods && goods->type == GoodType::eEquip ? "equip" : "";
		cell.add(icon);
		updateItemMarks(cell, *good, *icon);
	}
	cell.add(std::make_shared<Sprite>("common_tubiaoxuanzhongkuang.png"), 2, ListView::SELECTED_BOX_TAG);
}

void PackUI::onClickCell(ListItem &cell, const Row &good)
{
	the<SoundManager>().playTabClickEffect();
	// Must precede the check for an empty row, because locked cells usually hold no item and would
	// ignore the tap.
	if(cell.get_cell_id() > options.getUnlockCellNum())
		return onUnlockCellClick(cell.get_cell_id());
	if(!good)
		return;

	const GoodsRow *goods = the<GoodsCfg>().get(good->goods_id);
	if(!goods)
		return ccerr("unknown goods %d", good->goods_id);
	callIfSet(options.tapItem, *good, *goods, cell);
}

// Unlocks all cells up to the tapped one. Some of them may have been unlocked by the time the player agrees.
void PackUI::onUnlockCellClick(int position)
{
	constexpr int GOLD_PER_CELL = 20;
	const int lockedCells = position - options.getUnlockCellNum();
	// Copies the functions instead of capturing this, so the alert doesn't depend on the grid. If
	// 60 cells are unlocked, tapping cell 65 offers 5 cells for 100 gold. If 3 of them are
	// unlocked meanwhile, only 2 are requested.
	const auto unlockCells = [countUnlocked = options.getUnlockCellNum, unlock = options.unlockCell, position] {
		const int remainingCells = position - countUnlocked();
		if(remainingCells > 0)
			unlock(remainingCells);
	};
	showAlert(AlertOKCancel{.content = text("pack.unlock_cell_tips", lockedCells * GOLD_PER_CELL, lockedCells),
							.okCallback = unlockCells});
}

void PackUI::destroy()
{
	// Cancelled before the bag is tidied, so that the resulting updates no longer reach this grid.
	for(auto *subscription : {&cellChange, &bagChange, &wornChange})
		subscription->cancel();
	options.packBag();
}
