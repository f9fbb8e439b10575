/*
 * Draws an offer as a cell of a shop's list and opens the purchase dialog when the cell is tapped.
 * createOfferList connects renderOffer and the tap handler to the list; renderOffer then fills a
 * cell's layout through the small helpers for discount, limit and currency. The icon and currency
 * helpers are public, so other screens can show an offer in the same way.
 */
#include "features/mall/OfferCell.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "features/mall/MallBuyUI.h"
#include "ui/FloatingMsg.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int SMALLEST_NUMBERED_PACK = 3;
constexpr Size OFFER_ICON_SIZE{85, 85};

bool isEventPoints(int currency)
{
	return currency == CurrencyType::eShootHalberdPoint || currency == CurrencyType::eRechargePoint;
}

// Writes the discount in the Chinese way: 80% of the full price as "8" (tenths), 85% as "85".
void showDiscount(Layout &form, int percent)
{
	constexpr float DISTANCE_TO_MIDDLE = 11;
	const bool isReduced = percent > 0 && percent < 100;
	form.node("nodeDiscount").setVisible(isReduced);
	if(!isReduced)
		return;

	// 85 shows the frames 8 and 5. 80 gives 8 and 0, so the 0 is hidden and the 8 moves towards
	// the middle. 5 shows 0 and 5.
	const int tens = percent / 10, ones = percent % 10;
	auto &tensDigit = form.node<Sprite>("sprDiscountNumBig");
	auto &onesDigit = form.node<Sprite>("sprDiscountNumSmall");
	tensDigit.setFrame("common_scsz" + std::to_string(tens) + ".png");
	onesDigit.setFrame("common_scsz" + std::to_string(ones) + ".png");
	if(ones == 0) {
		onesDigit.setVisible(false);
		// The shift is added to the current position, so it expects a form whose digits are still
		// where the layout puts them.
		tensDigit.setX(tensDigit.position().x + DISTANCE_TO_MIDDLE);
	}
}

void showLimit(Layout &form, const Offer &offer)
{
	const char *limitTextKey = getPurchaseLimitTextKey(offer);
	form.node("nodeLimit").setVisible(limitTextKey);
	if(!limitTextKey)
		return;

	auto &label = form.node<Label>("labelLimit"), &number = form.node<Label>("labelLimitNum");
	label.setText(text(limitTextKey));
	// Empty if the offer has a kind of limit but createOffers found no valid count for it.
	number.setText(offer.unitsLeft ? std::to_string(*offer.unitsLeft) : "");
	number.setColor(colorOnDarkBackground(offer.soldOut ? Color::RED : Color::GREEN));
	// Must come after setText, since the label's width depends on its translated text.
	number.setX(label.position().x + label.size().width);
}

void renderOffer(ListItem &cell, const Offer &offer)
{
	Layout &form = cell.load("ui/mail/mallItem");
	form.node("sprGood").add(createOfferIcon(offer));
	form.node<Label>("ttfName").setText(getGoodName(offer.row->goods_id));
	form.node<Label>("ttfPrice").setText(std::to_string(offer.price));

	showCurrency(form, offer.row->currency_type);
	showDiscount(form, offer.pricePercent);
	showLimit(form, offer);

	form.node("nodeSoldout").setVisible(offer.soldOut);
	const bool isReduced = offer.pricePercent < 100;
	form.node("sprRecommend").setVisible(isReduced && !offer.soldOut);
}
}

List<Offer> &createOfferList(Node &parent, Shop::Event event)
{
	auto &list = List<Offer>::createIn(
		parent, {.repeat_x = 2, .repeat_y = 3, .direction = DIRECTION_VERTICAL, .extra_height = 20});
	list.renderItemHandler = renderOffer;
	// The event is copied into the handler, which runs long after the parameter is gone.
	list.clickItemHandler = [event](const Offer &offer, ListTap) {
		if(offer.soldOut)
			return;
		if(!the<GoodsCfg>().get(offer.row->goods_id))
			return showFailMsg(text("alert.no_goods_cfg"));
		MallBuyUI::showDlg(offer, event);
	};
	return list;
}

std::shared_ptr<Icon> createOfferIcon(const Offer &offer)
{
	const auto icon = createGoodIcon(offer.row->goods_id, {.size = OFFER_ICON_SIZE});
	const int piecesInPack = offer.row->sell_param.pack;
	if(piecesInPack >= SMALLEST_NUMBERED_PACK)
		icon->addCornerText(std::to_string(piecesInPack), Color::WHITE, 1, -1);
	return icon;
}

void showTipOnTap(Node &icon, const Offer &offer)
{
	// Copies only the goods id, so the offer may be gone by the time of the tap. The icon is kept
	// by reference and must still exist then.
	Button::addClickHandler(icon, [id = offer.row->goods_id, &icon] {
		the<TipsManager>().showUITips(RewardItem(RewardType::eGoods, 1, id), icon);
	});
}

void showCurrency(Layout &form, int currency)
{
	const bool isWord = isEventPoints(currency);
	form.node("labelCurrency").setVisible(isWord);
	auto &picture = form.node<Sprite>("sprCurrency");
	picture.setVisible(!isWord);
	if(!isWord)
		showCurrencyPicture(picture, currency);
}

void showCurrencyPicture(Sprite &picture, int currency)
{
	constexpr float HEIGHT = 40;
	picture.setFrame(getCurrencySpriteFrameName(currency));
	// Only shrinks: a height of 80 gives 40 / 80 = 0.5, while a height of 30 gives 40 / 40 = 1.
	// The frame must be set first, because its size is measured here.
	picture.setScale(HEIGHT / std::max(HEIGHT, picture.size().height));
}
