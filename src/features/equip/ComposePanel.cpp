/*
 * Shows one composing rule at a time, with its target, material, price and the number of materials
 * owned, and sends requests to compose it. The rule arrives with an event from the pack's side,
 * while changes of the bag only lead to a redraw. The widgets belong to the workshop, which also
 * keeps the event subscriptions.
 */
#include "features/equip/ComposePanel.h"
#include "config/tables/ComposeCfg.h"
#include "features/equip/EquipUI.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr IconLook ROUND_ICON{.size = {89, 88}, .frame = GoodIconType::eRound};
}

ComposePanel::ComposePanel(EquipUI &workshop) : workshop(workshop)
{
	workshop.onButton("menuItemComposeClick", [this] {
		if(selection)
			the<PackController>().composeGoods(selection->target_id);
	});

	workshop.onButton("menuItemOneKeyComposeClick", [this] {
		if(selection)
			the<PackController>().onekeyCompose(selection->target_id);
	});

	// The event carries either a newly chosen rule or null. Null keeps the current rule and only
	// draws it again.
	workshop.keepSubscription(the<Event>().Register(ON_COMPOSE_INFO_UPDATE, [this](const ComposeRow *chosenRule) {
		if(chosenRule)
			select(*chosenRule);
		else
			refresh();
	}));
	// Also reports changes of the bag, which may arrive after the reply to composing.
	workshop.keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { refresh(); }));
}

// The labels and icons keep their content until the next refresh.
void ComposePanel::clearSelection()
{
	selection = nullptr;
}

void ComposePanel::select(const ComposeRow &rule)
{
	// Only the address is stored, so the rule has to outlive the selection.
	selection = &rule;
	showSelection();
}

void ComposePanel::refresh()
{
	// The null check must come first, because countMaterial reads the selection. When the material
	// runs out, only the display is cleared. The rule stays selected and appears again once a
	// refresh finds material.
	if(selection && countMaterial() > 0)
		showSelection();
	else
		clearItemDetails();
}

int ComposePanel::countMaterial() const
{
	return the<PackController>().get_good_num_by_base_good_id(selection->material_id);
}

void ComposePanel::showSelection()
{
	const int ownedCount = countMaterial(), neededCount = selection->required_num;
	// With 17 owned and 5 needed, composing is possible 3 times, and at a price of 200 the total
	// is 600. A rule that needs nothing gives 0 instead of a division by zero.
	const int possibleTimes = neededCount > 0 ? ownedCount / neededCount : 0;
	workshop.node<Label>("ttfComposeTarget").setText(getGoodName(selection->target_id));
	workshop.node<Label>("ttfComposeMaterial").setText(getGoodName(selection->material_id));
	workshop.node<Label>("ttfComposeNum").setText(fillPlaceholders("%d/%d", {ownedCount, neededCount}));
	workshop.node<Label>("ttfComposePrice").setText(std::to_string(selection->currency_num));
	workshop.node<Label>("ttfComposeAllPrice")
		.setText(std::to_string(int64_t(possibleTimes) * selection->currency_num));

	const bool hasEnough = ownedCount >= neededCount;
	workshop.node("ttfComposeNum").setColor(colorOnDarkBackground(hasEnough ? Color::GREEN : Color::RED));
	showIcon("nodeComposeTarget", createGoodIcon(selection->target_id, ROUND_ICON));
	showIcon("nodeComposeMaterial", createGoodIcon(selection->material_id, ROUND_ICON));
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
