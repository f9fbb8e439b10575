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
constexpr Size EMPTY{80, 80}, WORN{85, 86};

// Shows which kind of equipment belongs into an empty cell, or the level that unlocks the cell.
void showEmpty(Layout &form, int cell)
{
	Node &place = form.node("nodeIcon");
	place.removeChildren();
	const bool open = isEquipCellUnlocked(cell);
	auto &picture = place.addNew<Sprite>("common_tubiaokuang.png");
	picture.stretchTo(EMPTY);
	auto &sign = place.addNew<Sprite>(open ? getEquipBaseFrameName(cell) : "common_suotodi.png");
	sign.stretchTo(EMPTY);
	if(open)
		place.addNew<Sprite>("common_zhandouli+.png");
	const EquipPartRow *part = the<EquipPartCfg>().get(cell);
	form.node<Label>("ttfOpenLevel").setText(open || !part ? "" : text("pack.equip_unlockcell_lv", part->open_lv));
}

void showWorn(Layout &form, const DATA_GOODS_BRIEF &item, const GoodsRow &goods)
{
	const int step = item.equip_info ? item.equip_info->strengthen_step : 0;
	const int shown = step + the<WingController>().get_wing_stren_add();
	replaceIconIfChanged(form.node("nodeIcon"), goods.id * 64u + shown,
						 [&] { return createEquipIcon(goods.id, step, true, {.size = WORN}); });
	const Rgb color = colorOnDarkBackground(getRGBColorByQuality(goods.color));
	for(auto &[name, words] :
		{std::pair("ttfLevel", "Lv" + std::to_string(goods.level)), {"ttfName", goods.goods_name}}) {
		auto &label = form.node<Label>(name);
		label.setText(words);
		label.setColor(color);
	}
}
}

void replaceIconIfChanged(Node &parent, int iconId, const std::function<std::shared_ptr<Icon>()> &createIcon)
{
	const auto there = parent.children();
	if(!there.empty() && there[0]->tag == iconId)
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
		auto &made = cells[cell - EquipSubtype::eHat];
		made = Layout::load("ui/weapon/equip_cell", {{"onCell", [onTapped, cell](int, Node &) { onTapped(cell); }}},
							place.size());
		place.add(made->root());
	}
}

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
	Layout &its = getCellLayout(cell);
	for(const char *name : {"ttfOpenLevel", "ttfLevel", "ttfName"})
		its.node<Label>(name).setText("");
	const DATA_GOODS_BRIEF *item = the<EquipController>().get_load_equip_by_cell(cell);
	const GoodsRow *goods = item ? the<GoodsCfg>().get(item->goods_id) : nullptr;
	if(goods)
		showWorn(its, *item, *goods);
	else
		showEmpty(its, cell);
	its.node("imgNotice").setVisible(tab != EquipTab::TabXilian && canImproveEquipInTab(tab, cell));
}

void EquipRack::select(int selected)
{
	for(int cell = EquipSubtype::eHat; cell <= EquipSubtype::eBelt; cell++)
		getCellLayout(cell).node("imgSelected").setVisible(cell == selected);
}
