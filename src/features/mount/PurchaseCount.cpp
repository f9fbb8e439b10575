/*
 * Keeps the price in step with the typed number and the chosen goods: a change of either runs
 * showCost, which reads the field anew.
 */
#include "features/mount/PurchaseCount.h"
#include "config/tables/MountCfg.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "ui/Screen.h"
#include <charconv>

namespace {
constexpr int MAX_NUMBER = 9999, MAX_DIGITS = 4; // limited by the int16 field of the request
}

PurchaseCount::PurchaseCount(DialogUI &screen) : screen(screen), numberField(screen.node<EditBox>("editNum"))
{
	numberField.setInputKind(EditBox::Kind::number);
	numberField.setMaxLength(MAX_DIGITS);
	numberField.onEvent = [this](EditBox::Event event) {
		if(event == EditBox::Event::changed)
			showCost();
	};
}

void PurchaseCount::setGoods(int goodsId)
{
	goods = goodsId;
	showCost();
}

int PurchaseCount::getNumber() const
{
	int number = 0;
	const std::string &fieldText = numberField.text();
	// Text without leading digits leaves the number at 0, and "12a" gives 12.
	std::from_chars(fieldText.data(), fieldText.data() + fieldText.size(), number);
	return std::clamp(number, 0, MAX_NUMBER);
}

void PurchaseCount::showCost()
{
	const GoodsPriceRow *price = the<MountCfg>().getLucky(goods);
	// Three goods at 20 each cost 60; goods without a price row show 0.
	const int cost = price ? getNumber() * price->currency_value : 0;
	screen.node<Label>("ttfCost").setText(text("mount.buy_cost", cost));
}
