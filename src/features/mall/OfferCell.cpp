#include "features/mall/OfferCell.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "features/mall/MallBuyUI.h"
#include "ui/FloatingMsg.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int SMALLEST_PACK = 3;
constexpr Size ICON{85, 85};

bool isPoints(int currency)
{
	return currency == CurrencyType::eShootHalberdPoint || currency == CurrencyType::eRechargePoint;
}

// Writes the discount in the Chinese way: 80% of the full price as "8" (tenths), 85% as "85".
void showDiscount(Layout &form, int percent)
{
	const bool cut = percent > 0 && percent < 100;
	form.node("nodeDiscount").setVisible(cut);
	if(!cut)
		return;
	constexpr float TO_THE_MIDDLE = 11;
	const auto write = [&](const char *digit, int value) {
		form.node<Sprite>(digit).setFrame("common_scsz" + std::to_string(value) + ".png");
	};
	write("sprDiscountNumBig", percent / 10);
	write("sprDiscountNumSmall", percent % 10);
	if(percent % 10 == 0) {
		form.node("sprDiscountNumSmall").setVisible(false);
		Node &tens = form.node("sprDiscountNumBig");
		tens.setX(tens.position().x + TO_THE_MIDDLE);
	}
}

void showLimit(Layout &form, const Offer &offer)
{
	const char *limit = getPurchaseLimitTextKey(offer);
	form.node("nodeLimit").setVisible(limit);
	if(!limit)
		return;
	auto &words = form.node<Label>("labelLimit"), &number = form.node<Label>("labelLimitNum");
	words.setText(text(limit));
	number.setText(offer.unitsLeft ? std::to_string(*offer.unitsLeft) : "");
	number.setColor(colorOnDarkBackground(offer.soldOut ? Color::RED : Color::GREEN));
	number.setX(words.position().x + words.size().width);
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
	form.node("sprRecommend").setVisible(offer.pricePercent < 100 && !offer.soldOut);
}
}

List<Offer> &createOfferList(Node &parent, Shop::Event event)
{
	auto &shelves = List<Offer>::createIn(
		parent, {.repeat_x = 2, .repeat_y = 3, .direction = DIRECTION_VERTICAL, .extra_height = 20});
	shelves.renderItemHandler = renderOffer;
	shelves.clickItemHandler = [event](const Offer &offer, ListTap) {
		if(offer.soldOut)
			return;
		if(!the<GoodsCfg>().get(offer.row->goods_id))
			return showFailMsg(text("alert.no_goods_cfg"));
		MallBuyUI::showDlg(offer, event);
	};
	return shelves;
}

std::shared_ptr<Icon> createOfferIcon(const Offer &offer)
{
	const auto icon = createGoodIcon(offer.row->goods_id, {.size = ICON});
	if(const int pack = offer.row->sell_param.pack; pack >= SMALLEST_PACK)
		icon->addCornerText(std::to_string(pack), Color::WHITE, 1, -1);
	return icon;
}

void showTipOnTap(Node &icon, const Offer &offer)
{
	Button::addClickHandler(icon, [id = offer.row->goods_id, &icon] {
		the<TipsManager>().showUITips(RewardItem(RewardType::eGoods, 1, id), icon);
	});
}

void showCurrency(Layout &form, int currency)
{
	const bool points = isPoints(currency);
	form.node("labelCurrency").setVisible(points);
	auto &picture = form.node<Sprite>("sprCurrency");
	picture.setVisible(!points);
	if(!points)
		showCurrencyPicture(picture, currency);
}

void showCurrencyPicture(Sprite &picture, int currency)
{
	constexpr float HEIGHT = 40;
	picture.setFrame(getCurrencySpriteFrameName(currency));
	picture.setScale(HEIGHT / std::max(HEIGHT, picture.size().height));
}
