/*
 * Lets the player pick a stone from the bag for one hole and requests the inlay. refresh() filters
 * and sorts the stones, each row hands its stone to choose(), and that leads to requestInlay(),
 * either directly or through a confirmation of the price. The request doesn't close the screen:
 * this happens when the event brings result 0, so after another result the player can choose
 * again.
 */
#include "features/equip/EquipInlayUI.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/pack/PackController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/CombatPower.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/Navigation.h"
#include "ui/widgets/Palette.h"

void EquipInlayUI::initUI()
{
	on("onMenuItemCancel", [] { closeDlg(); });
	on("onMenuItemGoDraw", [] {
		closeDlg();
		goToFunction(FunctionIDS::Draw);
	});

	stones = &List<DATA_GOODS_BRIEF>::createIn(
		node("nodeStones"),
		{.repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_click = false, .align_page = true});
	stones->renderItemHandler = [this](ListItem &cell, auto &stone) { renderStone(cell, stone); };

	keepSubscription(the<Event>().Register(ON_EQUIP_INLAY_STONE_RET, [](int result) {
		if(result == 0)
			closeDlg();
	}));
}

void EquipInlayUI::refresh()
{
	std::vector<DATA_GOODS_BRIEF> fittingStones;
	for(auto *stone : the<PackController>().getGoodsListByType(GoodType::eStone))
		if(get_jade_stone_type(stone->goods_id) == wish.stoneType)
			fittingStones.push_back(*stone);
	// Stones of the same level stay in the bag's order: levels 3, 5, 3 become 5, 3, 3, with the
	// two threes in their old sequence.
	std::stable_sort(fittingStones.begin(), fittingStones.end(), [](auto &a, auto &b) {
		return get_jade_stone_level(a.goods_id) > get_jade_stone_level(b.goods_id);
	});

	node("nodeList").setVisible(!fittingStones.empty());
	node("nodeEmpty").setVisible(fittingStones.empty());
	node<Label>("ttfEmpty").setText(text("equip.stone_name_" + std::to_string(wish.stoneType)));
	stones->set_data(std::move(fittingStones));
}

void EquipInlayUI::renderStone(ListItem &cell, const DATA_GOODS_BRIEF &stone)
{
	// The button's handler holds its own copy of the stone, so a later tap doesn't depend on the
	// reference passed in here.
	Layout &form =
		cell.load("ui/weapon/stoneItem", {{"onMenuItemInlay", [this, stone](int, Node &) { choose(stone); }}});
	form.node("nodeIcon").add(createGoodIcon(stone.goods_id, {.size = {66, 66}}));

	const GoodsRow *goods = the<GoodsCfg>().get(stone.goods_id);
	if(!goods)
		return;

	writeInQualityColor(form.node<Label>("ttfName"), goods->goods_name, goods->color);
	for(auto &[type, value] : the<GoodsCfg>().get_goods_battle_attribute(stone.goods_id))
		form.node<Label>("ttfAttr").setText(getBaTypeStr(type) + "+" + std::to_string(value));
	form.node<Label>("ttfNum").setText(text("equip.stone_left", stone.num));
}

void EquipInlayUI::choose(const DATA_GOODS_BRIEF &stone)
{
	if(the<GameSocket>().isReplyPending(JadeStoneInserted::command)) // the previous stone is still being inlaid
		return;
	if(!the<GoodsCfg>().get(stone.goods_id))
		return showFailMsg(text("equip.inlayjade_scmd_ret_2"));

	const InlayCostRow *cost = the<EquipPartCfg>().getEquipInlayCost(get_jade_stone_level(stone.goods_id));
	// A level without a cost row counts as free and skips the confirmation.
	const bool isFree = !cost || cost->inlay_cost <= 0;
	if(isFree)
		return requestInlay(stone.id);

	const bool costsGold = cost->inlay_cost_type == CurrencyType::eGold;
	// The balance is checked when the player confirms, not when the dialog opens, so money spent
	// or earned in between counts. Only the stone's id is captured, by value, because the row's
	// stone may be gone by then.
	const auto payAndInlay = [this, cost, costsGold, id = stone.id] {
		if(canPay(cost->inlay_cost_type, cost->inlay_cost))
			requestInlay(id);
		else
			showLackOfResAlert(costsGold ? LackOfResType::eGold : LackOfResType::eCoin);
	};
	const std::string currency = text(costsGold ? "common.gold" : "common.coin");
	// The callback uses this screen, so it is tied to the list, which is part of the screen, and
	// not to the dialog.
	showAlert(AlertOKCancel{.content = text("equip.inlay_jade_stone_confirm", cost->inlay_cost, currency),
							.okCallback = whileAlive(*stones, payAndInlay)});
}

void EquipInlayUI::requestInlay(ObjId stone)
{
	the<EquipController>().inlay_jade_stone(wish.part, wish.hole, stone);
}
