/*
 * Shows the level, attributes and price of a worn item's strengthening, and requests one or ten
 * steps. show() rebuilds the tab from the item that is in the cell at that moment, so the cell
 * number is the only state kept between calls. A tap goes through the check in strengthen(), and
 * the outcome arrives later as an event. After a success the workshop selects the item to show,
 * while a failure draws the same cell again.
 */
#include "features/equip/StrengthenPanel.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/wing/WingController.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/SuccessEffect.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

StrengthenPanel::StrengthenPanel(EquipUI &workshop) : workshop(workshop)
{
	workshop.onButton("menuItemStren", [this] { strengthen(1); });
	workshop.onButton("menuItemStrenTenTimes", [this] { strengthen(10); });

	workshop.keepSubscription(the<Event>().Register(ON_EQUIP_STRENGTHEN_INFO_UPDATE, [&workshop] {
		the<SoundManager>().playEffect("sound/ui/equip_stren_suc.mp3");
		workshop.selectImprovableItem();
		playSuccessAnimation("strengthen_success", 0);
	}));

	workshop.keepSubscription(the<Event>().Register(ON_EQUIP_STRENGTHEN_FAILED, [this] {
		show(cell);
		playSuccessAnimation("fail", 0);
	}));
}

void StrengthenPanel::show(int newCell)
{
	cell = newCell;
	const DATA_GOODS_BRIEF *item = getWornEquip(cell);
	const GoodsRow *goods = item ? the<GoodsCfg>().get(item->goods_id) : nullptr;

	// Emptied before the early return, so that nothing of the previous item stays. The methods
	// below add new nodes and would otherwise pile them up.
	for(const char *place : {"nodeStrengthenLevel", "nodeStrengthenAttrs", "nodeStrengthenPrice"})
		workshop.node(place).removeChildren();
	for(const char *label : {"ttfStrengthenTitle", "ttfWing", "ttfTopLevel"})
		workshop.node<Label>(label).setText("");
	// This is only the first decision. showLevel() hides the caption again if the item has reached
	// the top.
	workshop.node("ttfLevelCaption").setVisible(goods);
	workshop.node("nodeCoinShine2").setVisible(goods); // shines on the coin beside the price
	if(!goods)
		return workshop.node("nodeStrengthenIcon").removeChildren();

	auto &title = workshop.node<Label>("ttfStrengthenTitle");
	title.setText(goods->goods_name + " Lv" + std::to_string(goods->level));
	title.setColor(colorOnLightBackground(getRGBColorByQuality(goods->color)));
	replaceIconIfChanged(workshop.node("nodeStrengthenIcon"), goods->id, [&] {
		return createGoodIcon(goods->id, {.size = {86, 86}});
	});

	const int wingSteps = the<WingController>().get_wing_stren_add();
	if(wingSteps > 0)
		workshop.node<Label>("ttfWing").setText(text("wing.special_attribute_stren_add", wingSteps));

	// The steps from the wings count for the shown level and the attributes, but not for the price
	// or the limit. An item at step 10 with 3 wing steps shows 13, and still pays the price of
	// step 10.
	const int step = item->equip_info->strengthen_step;
	// The cost table also sets the limit: at step 10, a row for 11 must exist.
	const bool hasNextStep = the<StrengthenCfg>().get_base_strengthen_cost(step + 1);
	showLevel(step + wingSteps, hasNextStep);
	showAttributes(goods->id, step + wingSteps, hasNextStep);
	if(const StrengthenCostRow *cost = the<StrengthenCfg>().get_base_strengthen_cost(step))
		showPrice(workshop.node("nodeStrengthenPrice"), CurrencyType::eCoin, cost->need_coin);
}

void StrengthenPanel::showLevel(int steps, bool hasNextStep)
{
	workshop.node("ttfLevelCaption").setVisible(hasNextStep);
	if(!hasNextStep)
		return workshop.node<Label>("ttfTopLevel").setText(text("equip.stren_top_lv"));

	const auto digits = getArtNum("common_num_b_", steps);
	// Centres a number of any length on the node: digits 40 wide start at -20.
	digits->setPosition(-digits->size().width / 2, 0);
	workshop.node("nodeStrengthenLevel").add(digits);
}

// Shows the attributes side by side, each with its current value and the value after the next step.
void StrengthenPanel::showAttributes(int goodsId, int steps, bool hasNextStep)
{
	constexpr float GAP = 20;
	const auto currentValues = getStrengthenedValues(goodsId, steps);
	const auto nextValues = getStrengthenedValues(goodsId, steps + 1);
	Node &place = workshop.node("nodeStrengthenAttrs");
	// Divides what the gaps leave over. Two attributes in a width of 220 get (220 - 20) / 2 = 100
	// each, and the second starts at 120. max() prevents a division by zero if there are no
	// attributes.
	const float columnWidth =
		(place.size().width - GAP * (currentValues.size() - 1)) / std::max<size_t>(currentValues.size(), 1);

	for(size_t i = 0; i < currentValues.size(); i++) {
		AttrChange change{currentValues[i].type, currentValues[i].value};
		// At the top, `next` stays unset, so that no further value is promised. Otherwise both
		// lists are for the same item, and the same index means the same attribute.
		if(hasNextStep)
			change.next = nextValues[i].value;

		Node &slot = place.addNew<Node>();
		slot.setX(i * (columnWidth + GAP));
		showAttributeChanges(slot, {change}, {.ground = Ground::paper, .width = columnWidth, .lineHeight = 52});
	}
}

void StrengthenPanel::strengthen(int times)
{
	// The check is about a single step, even for a request of ten. Missing coins lead to the alert
	// for that currency, and other reasons choose a message by their number.
	const StrengthenCheck check = checkEquipCanbeStrened(cell);
	if(check.canStrengthenOnce())
		the<EquipController>().strengthen(cell, times);
	else if(check.reason == StrengthenCheck::noCoin)
		showLackOfResAlert(LackOfResType::eCoin);
	else
		showFailMsg(text("equip.strengthenfail_scmd_ret_" + std::to_string(check.reason)));
}
