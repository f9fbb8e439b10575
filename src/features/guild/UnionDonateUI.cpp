#include "features/guild/UnionDonateUI.h"
#include "core/MultiLang.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"

namespace {
enum { COIN, GOLD };

constexpr struct {
	const char *name; // suffix in the names of nodes and handlers
	int step; // the amount that counts as one point of contribution
	const char *remaining;
	int SCMD40031::*allowed; // how much the player may still donate today
	void (GuildController::*donate)(int);
} KINDS[] = {
	{"Coin", 20000, "union.remain_coin", &SCMD40031::remain_donate_coin, &GuildController::donate_coin},
	{"Gold", 20, "union.remain_gold", &SCMD40031::remain_donate_gold, &GuildController::donate_gold},
};

int64_t ownedMoney(int kind)
{
	const auto &role = the<RoleController>();
	return kind == COIN ? role.get_coin() : role.get_gold();
}
}

void UnionDonateUI::initUI()
{
	tabs = Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2"}),
				.labels = nodes<Label>({"ttfTab1", "ttfTab2"}),
				.views = nodes({"nodeCoin", "nodeGold"})});
	for(const int kind : {COIN, GOLD}) {
		onButton(std::string("onAdd") + KINDS[kind].name, [this, kind] { changeAmount(kind, 1); });
		onButton(std::string("onSub") + KINDS[kind].name, [this, kind] { changeAmount(kind, -1); });
	}
	onButton("onDonate", [this] {
		const int kind = tabs.get_cur_tab() - 1;
		(the<GuildController>().*KINDS[kind].donate)(amounts[kind]);
	});
	refreshOnReplies<SCMD40031>();
}

void UnionDonateUI::refresh()
{
	const GuildRecord &guild = the<GuildController>().getPlayerUnionInfo();
	for(const int kind : {COIN, GOLD}) {
		const auto &its = KINDS[kind];
		const auto write = [&](const char *label, const std::string &words) {
			node<Label>(std::string(label) + its.name).setText(words);
		};
		write("ttfRemain", text(its.remaining, guild.*its.allowed));
		write("ttfAmount", std::to_string(amounts[kind]));
		const std::string gain = "+" + std::to_string(amounts[kind] / its.step);
		write("ttfGain", gain);
		write("ttfWealth", gain);
	}
	node<Label>("ttfTotal").setText(std::to_string(guild.total_donate));
}

void UnionDonateUI::changeAmount(int currencyIndex, int steps)
{
	const int64_t to = amounts[currencyIndex] + int64_t(steps) * KINDS[currencyIndex].step;
	const int allowed = the<GuildController>().getPlayerUnionInfo().*KINDS[currencyIndex].allowed;
	if(to < 0 || (steps > 0 && to > std::min<int64_t>(ownedMoney(currencyIndex), allowed)))
		return;
	amounts[currencyIndex] = to;
	refresh();
}
