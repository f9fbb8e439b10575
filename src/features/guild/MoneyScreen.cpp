#include "features/guild/MoneyScreen.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/Formats.h"
#include "ui/Icons.h"

void MoneyScreen::initUI()
{
	onButton("onBtnAddGold", [] { the<Screens>().show("RechargeUI"); });
	onButton("onBtnAddCoin", [] { the<Screens>().show("CampBankUI"); });
	addCurrencyEffect(node("nodeGold"), CurrencyType::eGold);
	addCurrencyEffect(node("nodeCoin"), CurrencyType::eCoin);
	keep(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showMoney(); }));
	showMoney();
}

void MoneyScreen::showMoney()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfGold").setText(format_currency_num(role.get_gold()));
	node<Label>("ttfCoin").setText(format_currency_num(role.get_coin()));
}
