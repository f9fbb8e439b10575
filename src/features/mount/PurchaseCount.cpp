#include "features/mount/PurchaseCount.h"
#include "config/tables/MountCfg.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "ui/Screen.h"
#include <charconv>

namespace {
constexpr int MOST = 9999, DIGITS = 4; // limited by the int16 field of the request
}

PurchaseCount::PurchaseCount(DialogUI &screen) : screen(screen), numberField(screen.node<EditBox>("editNum"))
{
	numberField.setInputKind(EditBox::Kind::number);
	numberField.setMaxLength(DIGITS);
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
	int written = 0;
	const std::string &typed = numberField.text();
	std::from_chars(typed.data(), typed.data() + typed.size(), written);
	return std::clamp(written, 0, MOST);
}

void PurchaseCount::showCost()
{
	const GoodsPriceRow *price = the<MountCfg>().getLucky(goods);
	screen.node<Label>("ttfCost").setText(text("mount.buy_cost", price ? getNumber() * price->currency_value : 0));
}
