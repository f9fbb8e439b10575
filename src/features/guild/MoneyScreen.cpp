/*
 * Connects the money bar's buttons and balances. A derived screen that overrides `initUI()` must
 * call this one, as `UnionListUI` does.
 */
#include "features/guild/MoneyScreen.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "ui/widgets/Growth.h"

void MoneyScreen::initUI()
{
	onButton("onBtnAddGold", [] { the<Screens>().show("RechargeUI"); });
	onButton("onBtnAddCoin", [] { the<Screens>().show("CampBankUI"); });
	showBalance(node<Label>("ttfGold"), node("nodeGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), CurrencyType::eCoin);
}
