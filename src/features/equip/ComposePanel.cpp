#include "features/equip/ComposePanel.h"
#include "config/tables/ComposeCfg.h"
#include "features/equip/EquipUI.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr IconLook ROUND{.size = {89, 88}, .frame = GoodIconType::eRound};
constexpr const char *TEXTS[] = {"ttfComposeTarget", "ttfComposeMaterial", "ttfComposeNum", "ttfComposePrice",
								 "ttfComposeAllPrice"};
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
	const int have = chosen ? the<PackController>().get_good_num_by_base_good_id(chosen->material_id) : 0;
	if(!chosen || (!rule && have == 0))
		return clearItemDetails();
	const int need = chosen->required_num, all = need > 0 ? have / need : 0;
	const std::string texts[] = {getGoodName(chosen->target_id), getGoodName(chosen->material_id),
								 fillPlaceholders("%d/%d", {have, need}), std::to_string(chosen->currency_num),
								 std::to_string(int64_t(all) * chosen->currency_num)};
	for(size_t i = 0; i < std::size(TEXTS); i++)
		workshop.node<Label>(TEXTS[i]).setText(texts[i]);
	workshop.node("ttfComposeNum").setColor(colorOnDarkBackground(have >= need ? Color::GREEN : Color::RED));
	for(auto &[place, goods] :
		{std::pair("nodeComposeTarget", chosen->target_id), {"nodeComposeMaterial", chosen->material_id}}) {
		workshop.node(place).removeChildren();
		workshop.node(place).add(createGoodIcon(goods, ROUND));
	}
}

void ComposePanel::clearItemDetails()
{
	for(const char *label : TEXTS)
		workshop.node<Label>(label).setText("");
	for(const char *place : {"nodeComposeTarget", "nodeComposeMaterial"}) {
		workshop.node(place).removeChildren();
		workshop.node(place).add(createEmptyIcon(ROUND));
	}
}
