#include "features/equip/ComposePanel.h"
#include "config/tables/ComposeCfg.h"
#include "features/equip/EquipUI.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr IconLook ROUND_ICON{.size = {89, 88}, .frame = GoodIconType::eRound};
}

ComposePanel::ComposePanel(EquipUI &workshop) : workshop(workshop)
{
	workshop.onButton("menuItemComposeClick", [this] {
		if(chosen)
			the<PackController>().composeGoods(chosen->target_id);
	});

	workshop.onButton("menuItemOneKeyComposeClick", [this] {
		if(chosen)
			the<PackController>().onekeyCompose(chosen->target_id);
	});

	workshop.keepSubscription(
		the<Event>().Register(ON_COMPOSE_INFO_UPDATE, [this](const ComposeRow *rule) { show(rule); }));
}

void ComposePanel::clearSelection()
{
	chosen = nullptr;
}

void ComposePanel::show(const ComposeRow *rule)
{
	if(rule)
		chosen = rule;
	if(!chosen)
		return clearItemDetails();
	const int ownedCount = the<PackController>().get_good_num_by_base_good_id(chosen->material_id);
	if(!rule && ownedCount == 0)
		return clearItemDetails();

	const int neededCount = chosen->required_num;
	const int possibleTimes = neededCount > 0 ? ownedCount / neededCount : 0;
	workshop.node<Label>("ttfComposeTarget").setText(getGoodName(chosen->target_id));
	workshop.node<Label>("ttfComposeMaterial").setText(getGoodName(chosen->material_id));
	workshop.node<Label>("ttfComposeNum").setText(fillPlaceholders("%d/%d", {ownedCount, neededCount}));
	workshop.node<Label>("ttfComposePrice").setText(std::to_string(chosen->currency_num));
	workshop.node<Label>("ttfComposeAllPrice").setText(std::to_string(int64_t(possibleTimes) * chosen->currency_num));

	const bool hasEnough = ownedCount >= neededCount;
	workshop.node("ttfComposeNum").setColor(colorOnDarkBackground(hasEnough ? Color::GREEN : Color::RED));
	showIcon("nodeComposeTarget", createGoodIcon(chosen->target_id, ROUND_ICON));
	showIcon("nodeComposeMaterial", createGoodIcon(chosen->material_id, ROUND_ICON));
}

void ComposePanel::clearItemDetails()
{
	for(const char *label :
		{"ttfComposeTarget", "ttfComposeMaterial", "ttfComposeNum", "ttfComposePrice", "ttfComposeAllPrice"})
		workshop.node<Label>(label).setText("");
	showIcon("nodeComposeTarget", createEmptyIcon(ROUND_ICON));
	showIcon("nodeComposeMaterial", createEmptyIcon(ROUND_ICON));
}

void ComposePanel::showIcon(const char *place, const std::shared_ptr<Icon> &icon)
{
	workshop.node(place).removeChildren();
	workshop.node(place).add(icon);
}
