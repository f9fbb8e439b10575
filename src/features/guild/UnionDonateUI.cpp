/*
 * Lets the player set an amount of coins or gold in fixed steps and donate it. Both currencies
 * share the same code, and `CURRENCIES` holds what differs between them. The index `COIN` or
 * `GOLD` selects the table row, the amount and the tab, so all three must keep the same order.
 */
#include "features/guild/UnionDonateUI.h"
#include "core/MultiLang.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"

namespace {
enum { COIN, GOLD }; // in the order of the tabs

constexpr struct {
	const char *name; // suffix in the names of nodes and handlers
	int step; // the amount that counts as one point of contribution
	const char *remaining;
	// A pointer to a member, so that the same code can read the limit of either currency from the
	// guild's record.
	int GuildState::*allowedAmount; // how much the player may still donate today
	void (GuildController::*donate)(int);
} CURRENCIES[] = {
	{"Coin", 20000, "union.remain_coin", &GuildState::remain_donate_coin, &GuildController::donate_coin},
	{"Gold", 20, "union.remain_gold", &GuildState::remain_donate_gold, &GuildController::donate_gold},
};

int64_t ownedMoney(int currencyIndex)
{
	const auto &role = the<RoleController>();
	return currencyIndex == COIN ? role.get_coin() : role.get_gold();
}
}

void UnionDonateUI::initUI()
{
	tabs = Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2"}),
				.labels = nodes<Label>({"ttfTab1", "ttfTab2"}),
				.views = nodes({"nodeCoin", "nodeGold"})});
	for(const int index : {COIN, GOLD}) {
		onButton(std::string("onAdd") + CURRENCIES[index].name, [this, index] { changeAmount(index, 1); });
		onButton(std::string("onSub") + CURRENCIES[index].name, [this, index] { changeAmount(index, -1); });
	}
	onButton("onDonate", [this] {
		// Tabs count from 1: tab 2 gives index 1, which is gold.
		const int index = tabs.get_cur_tab() - 1;
		(the<GuildController>().*CURRENCIES[index].donate)(amounts[index]);
	});
	refreshOnReplies<GuildState>();
}

void UnionDonateUI::refresh()
{
	const GuildRecord &guild = the<GuildController>().getPlayerUnionInfo();
	for(const int index : {COIN, GOLD}) {
		const auto &currency = CURRENCIES[index];
		const auto setText = [&](const char *label, const std::string &value) {
			node<Label>(std::string(label) + currency.name).setText(value);
		};
		setText("ttfRemain", text(currency.remaining, guild.*currency.allowedAmount));
		setText("ttfAmount", std::to_string(amounts[index]));
		// Amounts only change by whole steps, so nothing is lost in the division: 60000 coins give
		// +3.
		const std::string gain = "+" + std::to_string(amounts[index] / currency.step);
		setText("ttfGain", gain);
		setText("ttfWealth", gain);
	}
	node<Label>("ttfTotal").setText(std::to_string(guild.total_donate));
}

void UnionDonateUI::changeAmount(int currencyIndex, int steps)
{
	const auto &currency = CURRENCIES[currencyIndex];
	const int64_t newAmount = amounts[currencyIndex] + int64_t(steps) * currency.step;
	const int allowedAmount = the<GuildController>().getPlayerUnionInfo().*currency.allowedAmount;
	// The smaller limit counts. With 50000 coins and 100000 allowed, the step from 40000 to 60000
	// is refused as a whole, and the amount stays at 40000.
	const int64_t maxAmount = std::min<int64_t>(ownedMoney(currencyIndex), allowedAmount);
	// A limit may have shrunk below the chosen amount: with 20000 left, 60000 can still go down to
	// 40000.
	const bool isTooMuch = steps > 0 && newAmount > maxAmount; // the player can always reduce the amount
	if(newAmount < 0 || isTooMuch)
		return;

	amounts[currencyIndex] = newAmount;
	refresh();
}
