/*
 * Lets the player choose a number of units of one offer and passes the purchase to the offer's
 * shop. The two buttons change the number, and showCost then derives the pieces, the price and the
 * abacus from it. When a new list of goods arrives, refresh takes over a changed price and shows
 * the total again.
 */
#include "features/mall/MallBuyUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/mall/Abacus.h"
#include "features/mall/OfferCell.h"
#include "features/pack/PackController.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

void MallBuyUI::initUI()
{
	refreshOnReplies<MainShopGoods, GuildShopGoods, ArenaShopGoods, BoardGameShopGoods, HalberdShopGoods,
					 RechargeShopGoods>();
	// The number stops at 1, so a tap at 1 changes nothing.
	onButton("onSub", [this] {
		units = std::max(1, units - 1);
		showCost();
	});
	onButton("onAdd", [this] { addUnit(); });
	onButton("onConfirm", [this] { buyAndClose(); });

	showGoods();
	showCurrency(*dialog()->layout(), offer.row->currency_type);

	// The mystic merchant sells the whole content of a cell at once, so no number can be chosen.
	if(offer.isFromMysticMerchant()) {
		node("nodeNum").setVisible(false);
		node<Label>("labelBuy").setText(text("mall.buy_num"));
	}

	if(offer.row->shop_type == MallType::TypeRechargePointMall)
		node<Label>("labelBtnTitle").setText(text("mall.exchange"));

	// showCost writes to the abacus, so the abacus must be created before the first call.
	abacus = &node("nodeAbacus").addNew<Abacus>();
	showCost();
}

// Prices can change at midnight. Offers of the mystic merchant are not updated: MysticMallController::buy refuses if
// the cell contains other goods by now.
void MallBuyUI::refresh()
{
	const Shop *shop = offer.isFromMysticMerchant() ? nullptr : findShop(offer.row->shop_type);
	if(!shop)
		return;
	for(const Offer &newOffer : shop->listOffers())
		if(newOffer.row == offer.row && newOffer.price != offer.price) {
			offer = newOffer;
			ignoreImpatientTap(*dialog());
			showCost();
		}
}

void MallBuyUI::showGoods()
{
	const int id = offer.row->goods_id;
	const GoodsRow *goods = the<GoodsCfg>().get(id);
	if(!goods)
		return;

	const auto icon = createOfferIcon(offer);
	node("nodeGood").add(icon);
	showTipOnTap(*icon, offer);

	writeInQualityColor(node<Label>("ttfName"), goods->goods_name, goods->color);
	node<Label>("labelOwnNum").setText(std::to_string(the<PackController>().get_good_num_by_base_good_id(id)));
	node<Label>("labelDesc").setText(goods->intro);
}

void MallBuyUI::showCost()
{
	// With a pack of 10 and a price of 50, 3 units show 30 pieces and cost 150. The cast comes
	// before the multiplication, so that a large product doesn't overflow an int.
	const int64_t pieces = int64_t(units) * offer.row->sell_param.pack, cost = calculateCost(units);
	node<Label>("ttfNumber").setText(std::to_string(pieces));
	node<Label>("ttfPrice").setText(std::to_string(cost));
	abacus->showNumber(cost);
}

void MallBuyUI::addUnit()
{
	// Checks the whole total, not just the price of the added unit: with 2 units at 50, the
	// balance must cover 150.
	if(!checkBalance(offer.row->currency_type, calculateCost(units + 1)))
		return;
	if(units >= getMaxUnits(offer))
		return showFailMsg(text("mall.no_more_goods"));
	units++;
	showCost();
}

void MallBuyUI::buyAndClose()
{
	// Disabled first, so that a second tap can't send the purchase again.
	node<MenuItem>("btnConfirm").setEnabled(false);
	const Shop *shop = findShop(offer.row->shop_type);
	// The first unit is checked only here, because addUnit checks from the second unit on. The
	// balance or the price can also have changed since then.
	if(shop && checkBalance(offer.row->currency_type, calculateCost(units)))
		shop->buy(offer, units, event);
	hideDlg();
}
