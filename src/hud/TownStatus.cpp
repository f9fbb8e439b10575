#include "hud/TownStatus.h"
#include "config/tables/ExpCfg.h"
#include "core/Enums.h"
#include "engine/Gauge.h"
#include "features/role/RoleController.h"
#include "hud/Hud.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"

namespace {
constexpr float POWER_SCALE = 0.5f;

float levelPercent()
{
	const auto &role = the<RoleController>();
	const ExpRow *row = the<ExpCfg>().get(role.get_lv());
	return row && row->exp > 0 ? 100.f * role.get_exp() / row->exp : 100; // full at the last level
}
}

void updateRoleInfo(const Hud &town)
{
	const auto &role = the<RoleController>();
	addCurrencyEffect(town.node("nodeGold"), CurrencyType::eGold);
	addCurrencyEffect(town.node("nodeCoin"), CurrencyType::eCoin);
	addCurrencyEffect(town.node("nodeStren"), CurrencyType::ePs);
	const auto write = [&](const char *label, const std::string &text) { town.node<Label>(label).setText(text); };
	write("ttfName", role.get_name());
	write("ttfGold", format_currency_num(role.get_gold()));
	write("ttfCoin", format_currency_num(role.get_coin()));
	write("ttfStrenInfo", std::to_string(role.get_ps()) + "/" + std::to_string(role.get_ps_lim()));
	write("ttfLv", levelText(role.get_lv()));
	const Node &name = town.node("ttfName");
	town.node("ttfLv").setX(name.position().x + name.size().width + LEVEL_GAP);
	Node &power = town.node("nodeTeamPower");
	power.removeChildren();
	const auto digits = getArtNum("common_zhandouli", role.get_power());
	digits->setScale(POWER_SCALE);
	power.add(digits);
	town.node<Gauge>("expProcessBar").setPercent(levelPercent());
}
