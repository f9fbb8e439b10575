/*
 * Draws the hero's worn equipment in a fixed set of cells. The constructor loads one layout per
 * cell and places it in the workshop's node with the same number; after that, draw() and
 * drawCell() only change the content of these layouts. The worn items are read from
 * EquipController at each drawing and not stored here, so the rack has to be drawn again after a
 * change.
 */
#include "features/equip/EquipRack.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/role/RoleController.h"
#include "features/wing/WingController.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr Size EMPTY_SIZE{80, 80}, WORN_SIZE{85, 86};

// Shows which kind of equipment belongs into an empty cell, or the level that unlocks the cell.
void showEmpty(Layout &form, int cell)
{
	Node &place = form.node("nodeIcon");
	place.removeChildren();
	place.addNew<Sprite>("common_tubiaokuang.png").stretchTo(EMPTY_SIZE);

	const bool isUnlocked = isEquipCellUnlocked(cell);
	place.addNew<Sprite>(isUnlocked ? getEquipBaseFrameName(cell) : "common_suotodi.png").stretchTo(EMPTY_SIZE);
	if(isUnlocked)
		place.addNew<Sprite>("common_zhandouli+.png");

	const EquipPartRow *part = the<EquipPartCfg>().get(cell);
	// A cell without a config row also counts as locked, but then there is no level to show.
	const bool showsLevel = !isUnlocked && part;
	form.node<Label>("ttfOpenLevel").setText(showsLevel ? text("pack.equip_unlockcell_lv", part->open_lv) : "");
}

void showWorn(Layout &form, const DATA_GOODS_BRIEF &item, const GoodsRow &goods)
{
	const int step = item.equip_info ? item.equip_info->strengthen_step : 0;
	const int stepWithWing = step + the<WingController>().get_wing_stren_add();
	constexpr unsigned MAX_STEPS = 64; // a limit that no item reaches
	// Goods id and step are packed into one number: id 10 at step 7 gives 647. Two different pairs
	// can't collide while the step with the wing bonus stays below 64. MAX_STEPS is unsigned so
	// that the product wraps for a very large goods id instead of overflowing a signed int.
	const int iconId = goods.id * MAX_STEPS + stepWithWing; // the icon changes with the step, too
	replaceIconIfChanged(form.node("nodeIcon"), iconId,
						 [&] { return createEquipIcon(goods.id, step, true, {.size = WORN_SIZE}); });

	const Rgb color = colorOnDarkBackground(getRGBColorByQuality(goods.color));
	form.node<Label>("ttfLevel").setText("Lv" + std::to_string(goods.level));
	form.node<Label>("ttfLevel").setColor(color);
	form.node<Label>("ttfName").setText(goods.goods_name);
	form.node<Label>("ttfName").setColor(color);
}
}

// Compares only the first child, so `parent` should hold nothing but the icon. The new icon has to
// get its tag, or the next call wouldn't recognise it.
void replaceIconIfChanged(Node &parent, int iconId, const std::function<std::shared_ptr<Icon>()> &createIcon)
{
	const auto oldIcons = parent.children();
	if(!oldIcons.empty() && oldIcons[0]->tag == iconId)
		return;

	parent.removeChildren();
	const auto icon = createIcon();
	icon->tag = iconId;
	parent.add(icon);
}

bool isEquipCellUnlocked(int cell)
{
	const EquipPartRow *part = the<EquipPartCfg>().get(cell);
	return part && the<RoleController>().get_lv() >= part->open_lv;
}

EquipRack::EquipRack(EquipUI &workshop, std::function<void(int)> onTapped)
{
	for(int cell = EquipSubtype::eHat; cell <= EquipSubtype::eBelt; cell++) {
		Node &place = workshop.node("nodeCell" + std::to_string(cell));
		auto &layout = cells[cell - EquipSubtype::eHat];
		// The handler copies `onTapped` and `cell`, since both are gone when the constructor has
		// returned.
		layout = Layout::load("ui/weapon/equip_cell", {{"onCell", [onTapped, cell](int, Node &) { onTapped(cell); }}},
							  place.size());
		place.add(layout->root());
	}
}

// The hat has index 0. at() throws for a cell outside the range from hat to belt.
Layout &EquipRack::getCellLayout(int cell)
{
	return *cells.at(cell - EquipSubtype::eHat);
}

void EquipRack::draw(int tab, int selected)
{
	for(int cell = EquipSubtype::eHat; cell <= EquipSubtype::eBelt; cell++)
		drawCell(tab, cell);
	select(selected);
}

void EquipRack::drawCell(int tab, int cell)
{
	Layout &layout = getCellLayout(cell);
	// showWorn() doesn't write the unlock level, and showEmpty() doesn't write level and name.
	// Without this reset, the texts of the former state would remain when an item is put on or
	// taken off.
	for(const char *name : {"ttfOpenLevel", "ttfLevel", "ttfName"})
		layout.node<Label>(name).setText("");

	const DATA_GOODS_BRIEF *item = the<EquipController>().get_load_equip_by_cell(cell);
	// An item whose goods id has no config row is drawn like an empty cell.
	const GoodsRow *goods = item ? the<GoodsCfg>().get(item->goods_id) : nullptr;
	if(goods)
		showWorn(layout, *item, *goods);
	else
		showEmpty(layout, cell);

	// For TabXilian the check only tells whether the item can be washed at all, not whether there
	// are stones for it, so it gives no notice.
	const bool hasNotice = tab != EquipTab::TabXilian && canImproveEquipInTab(tab, cell);
	layout.node("imgNotice").setVisible(hasNotice);
}

void EquipRack::select(int selected)
{
	// Goes through all cells so that the former mark disappears. A number outside the range leaves
	// no cell marked.
	for(int cell = EquipSubtype::eHat; cell <= EquipSubtype::eBelt; cell++)
		getCellLayout(cell).node("imgSelected").setVisible(cell == selected);
}
