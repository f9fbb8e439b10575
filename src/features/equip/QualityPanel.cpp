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
constexpr int RAISED = 1103; // id of an effect
constexpr float PIECE = 85; // size of an item's icon
constexpr const char *SIDES[] = {"Item", "Target"};
constexpr const char *MATERIALS[] = {"nodeQualityMaterial1", "nodeQualityMaterial2"};

void writeValues(Node &place, const std::vector<AttrValue> &values, Rgb color)
{
	constexpr size_t ROWS = 2;
	constexpr float PITCH = 27;
	for(size_t i = 0; i < std::min(values.size(), ROWS); i++) {
		const float y = place.size().height - PITCH * (i + 0.5f);
		const auto write = [&](const std::string &words, Rgb dye, float across) {
			auto &label = place.addNew<Label>(words, 18);
			label.setColor(colorOnDarkBackground(dye));
			label.setAnchor({across, 0.5f});
			label.setPosition(across * place.size().width, y);
		};
		write(getBaTypeStr(values[i].type) + "：", Color::BROWN, 0);
		write("+" + std::to_string(values[i].value), color, 1);
	}
}

// Shows where a material is found. Equipment and fragments are looked up by type.
void showMaterialSource(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	const bool byKind = goods && (goods->type == GoodType::eEquip || goods->type == GoodType::eEquipFragment);
	showLackOfResCfgAlert(byKind ? goods->type : goodsId, goodsId);
}
}

QualityPanel::QualityPanel(EquipUI &workshop) : workshop(workshop)
{
	workshop.onButton("menuItemUpgradeQualityClick", [this] {
		// While the effect plays, the next item may already be shown. A second tap isn't meant for it.
		if(item && this->workshop.node("nodeQualityEffect").children().empty())
			the<EquipController>().upgrade_quality(item);
	});
	workshop.keepSubscription(
		the<Event>().Register(ON_UPGRADE_QUALITY_INFO_UPDATE, [this](const DATA_GOODS_BRIEF *onlyChosen) {
			if(onlyChosen)
				return;
			the<SoundManager>().playEffect("sound/ui/equip_stren_suc.mp3");
			Node &place = this->workshop.node("nodeQualityEffect");
			place.add(SceneEffect::create(RAISED, {.onEnded = whileAlive(place, [this] { show(cell); })}));
		}));
}

void QualityPanel::show(int to)
{
	cell = to;
	clear();
	const DATA_GOODS_BRIEF *worn = getWornEquip(cell);
	const GoodsRow *goods = worn ? the<GoodsCfg>().get(worn->goods_id) : nullptr;
	const EquipUpgradeRow *rule = goods ? the<GoodsCfg>().get_equip_upgrade_quality_cfg(goods->id) : nullptr;
	const GoodsRow *target = rule ? the<GoodsCfg>().get(rule->target_equip_id) : nullptr;
	if(goods) {
		workshop.node("nodeUpgradable").setVisible(target);
		workshop.node("nodeNotUpgradable").setVisible(!target);
	}
	workshop.node("ttfQualityBest").setVisible(goods);
	if(!goods)
		return showEmptyIcons();
	if(!target)
		return replaceIconIfChanged(workshop.node("nodeQualityBest"), goods->id, [&] {
			return createGoodIcon(goods->id, {.size = {90, 90}});
		});
	item = worn->id;
	const int steps = worn->equip_info->strengthen_step;
	const int64_t before = showEquipAndGetPower("Item", *goods, steps),
				  after = showEquipAndGetPower("Target", *target, steps);
	workshop.node<Label>("ttfPowerGain").setText(std::to_string(after - before));
	workshop.node("sprPowerArrow").setVisible(true);
	showMaterials(*rule);
}

// Also forgets the item. Otherwise the button would upgrade an item that isn't shown any more.
void QualityPanel::clear()
{
	item = {};
	for(const std::string side : SIDES) {
		for(const char *label : {"", "Lv", "Power"})
			workshop.node<Label>("ttfQuality" + side + label).setText("");
		workshop.node("nodeQuality" + side + "Attrs").removeChildren();
	}
	for(const char *place : MATERIALS)
		workshop.node(place).removeChildren();
	workshop.node<Label>("ttfPowerGain").setText("");
	workshop.node("sprPowerArrow").setVisible(false);
}

void QualityPanel::showEmptyIcons()
{
	constexpr float SMALL = 56;
	const auto showEmpty = [this](const std::string &place, float size, float x) {
		workshop.node(place).removeChildren();
		const auto icon = createEmptyIcon({.size = {size, size}, .frame = GoodIconType::eRect});
		icon->setX(x);
		workshop.node(place).add(icon);
	};
	for(const std::string side : SIDES)
		showEmpty("nodeQuality" + side, PIECE, 0);
	for(const char *material : MATERIALS)
		showEmpty(material, SMALL, SMALL / 2);
	showEmpty("nodeQualityBest", PIECE, 0);
}

int64_t QualityPanel::showEquipAndGetPower(const std::string &side, const GoodsRow &goods, int steps)
{
	const auto values = getStrengthenedValues(goods.id, steps);
	const int64_t power = count_ba_attr_list_power(values);
	replaceIconIfChanged(workshop.node("nodeQuality" + side), goods.id, [&] {
		const auto icon = createGoodIcon(goods.id, {.size = {PIECE, PIECE}});
		Button::addClickHandler(
			*icon, [id = goods.id, icon = icon.get()] { the<TipsManager>().showTips(TipsType::eEquip, id, *icon); });
		return icon;
	});
	writeInQualityColor(workshop.node<Label>("ttfQuality" + side), goods.goods_name, goods.color);
	workshop.node<Label>("ttfQuality" + side + "Lv").setText("Lv" + std::to_string(goods.level));
	workshop.node<Label>("ttfQuality" + side + "Power").setText(text("equip.power_tip") + std::to_string(power));
	writeValues(workshop.node("nodeQuality" + side + "Attrs"), values, side == "Item" ? Color::CANARY : Color::GREEN);
	return power;
}

void QualityPanel::showMaterials(const EquipUpgradeRow &rule)
{
	for(size_t i = 0; i < std::min(rule.need_goods.size(), std::size(MATERIALS)); i++) {
		const auto &need = rule.need_goods[i];
		showMaterial(workshop.node(MATERIALS[i]), need.goods_id, need.num,
					 {.width = 220, .onMore = [id = need.goods_id] { showMaterialSource(id); }});
	}
}

Node *QualityPanel::getPlusButtonForGuide() const
{
	const auto parts = workshop.node(MATERIALS[0]).children();
	return parts.size() < 2 ? nullptr : parts.back(); // a single child is only the empty frame
}
