/*
 * Compares a worn item with the one it becomes at the next quality, and requests the upgrade.
 * show() follows a chain from the cell to the item, its upgrade rule and the target, and where the
 * chain ends decides the view: empty icons, the best quality, or the comparison with its
 * materials. Only the comparison sets `item`, without which the upgrade button does nothing. After
 * a success, an effect plays first, and show() runs again when it ends.
 */
#include "features/equip/QualityPanel.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int QUALITY_EFFECT = 1103;
constexpr float GOODS_SIZE = 85;
constexpr const char *MATERIALS[] = {"nodeQualityMaterial1", "nodeQualityMaterial2"};

void writeValues(Node &place, const std::vector<AttrValue> &values, Rgb valueColor)
{
	constexpr size_t MOST_ROWS = 2;
	constexpr float ROW_HEIGHT = 27;
	constexpr float LEFT = 0, RIGHT = 1;
	for(size_t i = 0; i < std::min(values.size(), MOST_ROWS); i++) {
		// Places the middle of each row, counted from the top. In a place 54 high, the rows are at
		// 40.5 and 13.5.
		const float y = place.size().height - ROW_HEIGHT * (i + 0.5f);
		const auto write = [&](const std::string &content, Rgb color, float side) {
			auto &label = place.addNew<Label>(content, 18);
			label.setColor(colorOnDarkBackground(color));
			// The side is both the anchor and a share of the width. 0 puts the text's left edge at
			// the left border, and 1 puts its right edge at the right border.
			label.setAnchor({side, 0.5f});
			label.setPosition(side * place.size().width, y);
		};
		write(getBaTypeStr(values[i].type) + "：", Color::BROWN, LEFT);
		write("+" + std::to_string(values[i].value), valueColor, RIGHT);
	}
}

// Shows where a material is found. Equipment and fragments are looked up by type.
void showMaterialSource(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	const bool isFoundByType = goods && (goods->type == GoodType::eEquip || goods->type == GoodType::eEquipFragment);
	// An id without a goods row is passed on as it is, like that of an ordinary material.
	showLackOfResCfgAlert(isFoundByType ? goods->type : goodsId, goodsId);
}
}

// The nodes that show an item.
struct QualityPanel::ItemNodes {
	const char *icon, *name, *level, *power, *attributes;
	Rgb attributeColor;
};
constexpr QualityPanel::ItemNodes QualityPanel::CURRENT = {
	.icon = "nodeQualityItem",
	.name = "ttfQualityItem",
	.level = "ttfQualityItemLv",
	.power = "ttfQualityItemPower",
	.attributes = "nodeQualityItemAttrs",
	.attributeColor = Color::CANARY,
};
constexpr QualityPanel::ItemNodes QualityPanel::UPGRADED = {
	.icon = "nodeQualityTarget",
	.name = "ttfQualityTarget",
	.level = "ttfQualityTargetLv",
	.power = "ttfQualityTargetPower",
	.attributes = "nodeQualityTargetAttrs",
	.attributeColor = Color::GREEN,
};

QualityPanel::QualityPanel(EquipUI &workshop) : workshop(workshop)
{
	workshop.onButton("menuItemUpgradeQualityClick", [this] {
		// While the effect plays, the next item may already be shown. A second tap isn't meant for it.
		if(item && this->workshop.node("nodeQualityEffect").children().empty())
			the<EquipController>().upgrade_quality(item);
	});

	workshop.keepSubscription(
		the<Event>().Register(ON_UPGRADE_QUALITY_INFO_UPDATE, [this](const DATA_GOODS_BRIEF *chosenItem) {
			// The event carries no item if the upgrade has succeeded.
			const bool hasSucceeded = !chosenItem;
			if(!hasSucceeded)
				return;
			the<SoundManager>().playEffect("sound/ui/equip_stren_suc.mp3");
			Node &place = this->workshop.node("nodeQualityEffect");
			// While the effect is a child of this node, the button above ignores taps. The
			// callback reads `cell` only when the effect ends, so it shows the cell that is
			// selected by then.
			place.add(SceneEffect::create(QUALITY_EFFECT, {.onEnded = whileAlive(place, [this] { show(cell); })}));
		}));
}

void QualityPanel::show(int newCell)
{
	cell = newCell;
	// Must come before the early returns below. Otherwise an empty cell would keep the previous
	// item's texts, and the button its id.
	clear();
	// Each lookup depends on the one before, so a null passes down to `target`. A missing target
	// with existing goods means that the item can't be upgraded further.
	const DATA_GOODS_BRIEF *wornItem = getWornEquip(cell);
	const GoodsRow *goods = wornItem ? the<GoodsCfg>().get(wornItem->goods_id) : nullptr;
	const EquipUpgradeRow *rule = goods ? the<GoodsCfg>().get_equip_upgrade_quality_cfg(goods->id) : nullptr;
	const GoodsRow *target = rule ? the<GoodsCfg>().get(rule->target_equip_id) : nullptr;

	if(goods) {
		workshop.node("nodeUpgradable").setVisible(target);
		workshop.node("nodeNotUpgradable").setVisible(!target);
	}
	workshop.node("ttfQualityBest").setVisible(goods);
	if(!goods)
		return showEmptyIcons();
	// Returns before `item` is set, which keeps the upgrade button without effect here.
	if(!target)
		return replaceIconIfChanged(workshop.node("nodeQualityBest"), goods->id, [&] {
			return createGoodIcon(goods->id, {.size = {90, 90}});
		});

	item = wornItem->id;
	// Both items are calculated with the same steps, so the difference comes from the quality
	// alone. Powers of 1200 and 1500 show a gain of 300.
	const int steps = wornItem->equip_info->strengthen_step;
	const int64_t oldPower = showEquipAndGetPower(CURRENT, *goods, steps);
	const int64_t newPower = showEquipAndGetPower(UPGRADED, *target, steps);
	workshop.node<Label>("ttfPowerGain").setText(std::to_string(newPower - oldPower));
	workshop.node("sprPowerArrow").setVisible(true);
	showMaterials(*rule);
}

// Also forgets the item. Otherwise the button would upgrade an item that isn't shown any more.
void QualityPanel::clear()
{
	item = {};
	// The icons aren't touched here, because replaceIconIfChanged() compares them with the next
	// item and can keep them.
	for(const ItemNodes *nodes : {&CURRENT, &UPGRADED}) {
		for(const char *label : {nodes->name, nodes->level, nodes->power})
			workshop.node<Label>(label).setText("");
		workshop.node(nodes->attributes).removeChildren();
	}

	for(const char *place : MATERIALS)
		workshop.node(place).removeChildren();
	workshop.node<Label>("ttfPowerGain").setText("");
	workshop.node("sprPowerArrow").setVisible(false);
}

void QualityPanel::showEmptyIcons()
{
	constexpr float MATERIAL_SIZE = 56;
	const auto showEmpty = [this](const char *place, float size, float x) {
		workshop.node(place).removeChildren();
		const auto icon = createEmptyIcon({.size = {size, size}, .frame = GoodIconType::eRect});
		icon->setX(x);
		workshop.node(place).add(icon);
	};

	// Covers the icons of both views. Without an item, show() doesn't switch between them, so
	// either may be the visible one.
	showEmpty(CURRENT.icon, GOODS_SIZE, 0);
	showEmpty(UPGRADED.icon, GOODS_SIZE, 0);
	// Material icons are moved right by half their size, 56 / 2 = 28, while the others stay at 0.
	for(const char *material : MATERIALS)
		showEmpty(material, MATERIAL_SIZE, MATERIAL_SIZE / 2);
	showEmpty("nodeQualityBest", GOODS_SIZE, 0);
}

int64_t QualityPanel::showEquipAndGetPower(const ItemNodes &nodes, const GoodsRow &goods, int steps)
{
	const auto values = getStrengthenedValues(goods.id, steps);
	const int64_t power = count_ba_attr_list_power(values);
	replaceIconIfChanged(workshop.node(nodes.icon), goods.id, [&] {
		const auto icon = createGoodIcon(goods.id, {.size = {GOODS_SIZE, GOODS_SIZE}});
		// The handler belongs to the icon, so it holds a plain pointer. An owning one would make
		// the icon keep itself alive.
		Button::addClickHandler(
			*icon, [id = goods.id, icon = icon.get()] { the<TipsManager>().showTips(TipsType::eEquip, id, *icon); });
		return icon;
	});

	writeInQualityColor(workshop.node<Label>(nodes.name), goods.goods_name, goods.color);
	workshop.node<Label>(nodes.level).setText("Lv" + std::to_string(goods.level));
	workshop.node<Label>(nodes.power).setText(text("equip.power_tip") + std::to_string(power));
	// The labels are added to what is there, so this relies on clear() having emptied the node.
	writeValues(workshop.node(nodes.attributes), values, nodes.attributeColor);
	return power;
}

void QualityPanel::showMaterials(const EquipUpgradeRow &rule)
{
	// The tab has room for two materials. If the rule needs only one, the second place stays empty
	// as clear() left it.
	for(size_t i = 0; i < std::min(rule.need_goods.size(), std::size(MATERIALS)); i++) {
		const auto &material = rule.need_goods[i];
		showMaterial(workshop.node(MATERIALS[i]), material.goods_id, material.num,
					 {.width = 220, .onMore = [id = material.goods_id] { showMaterialSource(id); }});
	}
}

Node *QualityPanel::getPlusButtonForGuide() const
{
	// Relies on the order in which the parts are added: the plus button has to be the last child.
	const auto parts = workshop.node(MATERIALS[0]).children();
	const bool hasMaterial = parts.size() >= 2; // a single child is only the empty frame
	return hasMaterial ? parts.back() : nullptr;
}
