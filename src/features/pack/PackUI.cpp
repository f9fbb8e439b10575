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
constexpr float PITCH = 88, ROWS = 5; // distance between cells, and rows per page
constexpr int PRICE = 20; // gold to unlock a cell
constexpr const char *ICON = "icon";

// The filters in the order of their buttons. The buttons for equipment and for mount goods share a place, so only one
// of them is visible.
constexpr int FILTERS[] = {PackFilter::eFilterAll, PackFilter::eFilterEquip, PackFilter::eFilterMountGoods,
						   PackFilter::eFilterStone, PackFilter::eFilterOther};

int getFilterTab(int filter)
{
	return std::find(std::begin(FILTERS), std::end(FILTERS), filter) - std::begin(FILTERS) + 1;
}

struct ChosenFilter {
	int filter = PackFilter::eFilterAll;
	std::function<std::vector<DATA_GOODS_BRIEF>()> custom;
};

std::vector<DATA_GOODS_BRIEF> copyItems(const std::vector<const DATA_GOODS_BRIEF *> &items)
{
	std::vector<DATA_GOODS_BRIEF> all;
	for(auto *item : items)
		all.push_back(*item);
	return all;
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
	default: return {};
	}
}

std::shared_ptr<Icon> createItemIcon(const DATA_GOODS_BRIEF &item, const GoodsRow *goods)
{
	const bool worn = goods && (goods->type == GoodType::eEquip || goods->type == GoodType::eMountEquip);
	auto icon = worn && item.equip_info ? createEquipIcon(item.goods_id, item.equip_info->strengthen_step)
										: createGoodIcon(item.goods_id);
	if(goods && goods->max_overlap > 0)
		icon->addCornerText(std::to_string(item.num), Color::WHITE, 1, -1);
	icon->name = ICON;
	return icon;
}
}

PackUI::PackUI(PackOptions given) : options(std::move(given))
{
	auto &pack = the<PackController>();
	if(!options.getUnlockCellNum)
		options.getUnlockCellNum = [&pack] { return pack.get_cell_num(); };
	if(!options.unlockCell)
		options.unlockCell = [&pack](int more) { pack.unlockGrid(more); };
	if(!options.packBag)
		options.packBag = [&pack] { pack.packBag(); };
	the<ChosenFilter>().filter = PackFilter::eFilterAll;
	layout = Layout::load("ui/pack", {}, {options.columns * PITCH, ROWS * PITCH});
	layout->setHandler("menuItemPackBagClick", [this](int, Node &) { options.packBag(); });
	add(layout->root());
	initCells();
	initFilters();
	cellChange =
		the<Event>().Register(ON_PACK_CELL_UPDATE, [this](const DATA_GOODS_BRIEF &item) { refreshPackCell(item); });
	bagChange = the<Event>().Register(ON_PACK_UPDATE, [this] { refreshInNextFrame(); });
	wornChange = the<Event>().Register(ON_EQUIP_INFO_UPDATE, [this] { refreshItemMarks(); });
}

void PackUI::initFilters()
{
	std::vector<MenuItem *> buttons;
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
		{.repeat_x = options.columns, .repeat_y = int(ROWS), .direction = DIRECTION_VERTICAL, .async_list = true});
	cells->renderItemHandler = [this](ListItem &cell, const Row &good) { renderCell(cell, good); };
	cells->clickItemHandler = [this](const Row &good, ListTap tap) { onClickCell(tap.cell, good); };
	const Size view = cells->viewSize();
	scrollBar = &layout->node("scrollbar").addNew<ScrollBar>(view, view, DIRECTION_VERTICAL);
	refreshPack();
	cells->scrollHandler = [this] {
		const float beyond = getScrollRange();
		scrollBar->slideTo(beyond > 0 ? -cells->offset().y / beyond : 0);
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
	const float lower = ROWS * PITCH - height;
	const Size view{cells->viewSize().width, height};
	cells->setViewSize(view);
	cells->setY(lower);
	scrollBar->changeSize(view, cells->container().size());
	scrollBar->setY(lower + height / 2);
	alignTop();
}

void PackUI::alignTop()
{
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
	if(!std::exchange(isRefreshPending, true))
		everyFrame([this](double) {
			stopEveryFrameCallback();
			refreshPack();
		});
}

std::vector<PackUI::Row> PackUI::get_goods_list() const
{
	std::vector<Row> rows(options.cells);
	if(the<ChosenFilter>().filter == PackFilter::eFilterAll) {
		for(auto &[cell, item] : the<PackController>().getGoodsList())
			if(cell >= 1 && cell <= int(rows.size()))
				rows[cell - 1] = item;
		return rows;
	}
	const auto listed = listFilteredItems(the<ChosenFilter>());
	std::copy_n(listed.begin(), std::min(listed.size(), rows.size()), rows.begin());
	return rows;
}

void PackUI::refreshPackCell(const DATA_GOODS_BRIEF &item)
{
	if(the<ChosenFilter>().filter == PackFilter::eFilterAll)
		cells->refresh_item(item.cell, item.num > 0 ? Row(item) : Row());
	else
		refreshInNextFrame();
}

void PackUI::refreshItemMarks()
{
	const auto rows = cells->get_data();
	for(int index = 1; index <= std::min<int>(options.getUnlockCellNum(), rows.size()); index++)
		if(ListItem *cell = cells->get_item(index))
			if(auto *icon = cell->find<Icon>(ICON))
				updateItemMarks(*cell, *rows[index - 1], *icon);
}

void PackUI::renderCell(ListItem &cell, const Row &good)
{
	const bool locked = cell.get_cell_id() > options.getUnlockCellNum();
	cell.addNew<Sprite>(locked ? "common_suotodi.png" : "common_tubiaokuang.png");
	if(!locked && good && good->num > 0) {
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
void PackUI::onUnlockCellClick(int index)
{
	const int more = index - options.getUnlockCellNum();
	const auto unlock = [unlocked = options.getUnlockCellNum, unlock = options.unlockCell, index] {
		if(const int left = index - unlocked(); left > 0)
			unlock(left);
	};
	showAlert(AlertOKCancel{.content = text("pack.unlock_cell_tips", more * PRICE, more), .okCallback = unlock});
}

void PackUI::destroy()
{
	for(auto *subscription : {&cellChange, &bagChange, &wornChange})
		subscription->cancel();
	options.packBag();
}
