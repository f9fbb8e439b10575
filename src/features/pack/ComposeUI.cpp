/*
 * Shows one compose rule and sends the orders to compose once or in bulk. The rule is copied when
 * the dialog opens and stays the same, so refresh draws names, icons and the single price, while
 * updateCountsAndCost redraws what depends on the bag. Compose and bag events run only that second
 * part.
 */
#include "features/pack/ComposeUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"

void ComposeUI::showForMaterial(int materialId)
{
	if(const ComposeRow *rule = the<ComposeCfg>().get(materialId))
		showDlg(*rule);
}

void ComposeUI::initUI()
{
	onButton("menuItemCompose", [this] { the<PackController>().composeGoods(rule.target_id); });
	onButton("menuItemOneKeyCompose", [this] { the<PackController>().onekeyCompose(rule.target_id); });
	// The event's rule is ignored, since the dialog keeps its own. It must not be dereferenced
	// unchecked: PackController passes null after a composition.
	keepSubscription(
		the<Event>().Register(ON_COMPOSE_INFO_UPDATE, [this](const ComposeRow *) { updateCountsAndCost(); }));
	keepSubscription(
		the<Event>().Register(ON_PACK_CELL_UPDATE, [this](const DATA_GOODS_BRIEF &) { updateCountsAndCost(); }));
	keepSubscription(the<Event>().Register(ON_ONEKEY_COMPOSE_SUCCESS, [] { closeDlg(); }));
}

void ComposeUI::refresh()
{
	const std::string target = the<GoodsCfg>().get_goods_name(rule.target_id);
	node<Label>("ttfRuleName").setText(text("compose.title", target));
	fitPanelToTitle(node<Panel>("plaque"), node<Label>("ttfRuleName"));
	node<Label>("ttfMaterialName").setText(the<GoodsCfg>().get_goods_name(rule.material_id));
	node<Label>("ttfTargetName").setText(target);

	const auto showGoods = [this](const char *parent, int goodsId) {
		// Without this, each further refresh would add another icon on top.
		node(parent).removeChildren();
		node(parent).add(createGoodIcon(goodsId));
	};
	showGoods("nodeMaterial", rule.material_id);
	showGoods("nodeTarget", rule.target_id);

	for(const char *price : {"sprComposeCost", "sprOneKeyCost"})
		node<Sprite>(price).setFrame(getCurrencySpriteFrameName(rule.currency_type));
	node<Label>("ttfComposeCost").setText(std::to_string(rule.currency_num));
	updateCountsAndCost();
}

void ComposeUI::updateCountsAndCost()
{
	const int ownCount = the<PackController>().get_good_num_by_base_good_id(rule.material_id);
	const bool hasEnough = ownCount >= rule.required_num;
	auto &materialCount = node<Label>("ttfMaterialNum");
	materialCount.setText(fillPlaceholders("%d/%d", {ownCount, rule.required_num}));
	materialCount.setColor(colorOnLightBackground(hasEnough ? Color::GREEN : Color::RED));

	// With 17 owned and 5 required, 17 / 5 gives 3 products, and 2 units are left over. A
	// required_num of 0 would divide by zero, so it counts as no product.
	const int possibleProducts = rule.required_num > 0 ? ownCount / rule.required_num : 0;
	node<Label>("ttfTargetNum").setText(std::to_string(possibleProducts));
	// Widened before multiplying: 50000 products at 50000 each cost 2.5 billion, more than a
	// 32-bit int holds.
	node<Label>("ttfOneKeyCost").setText(std::to_string(int64_t(possibleProducts) * rule.currency_num));
}
