/*
 * Copies the player's values from RoleController into the nodes of the town's HUD. Nothing is
 * remembered between calls, so updateRoleInfo() has to be called again after a value changes.
 */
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
float getLevelPercent()
{
	const auto &role = the<RoleController>();
	const ExpRow *row = the<ExpCfg>().get(role.get_lv());
	// A level without a row, or with no experience to gain, counts as the last one. This also
	// keeps the division below from dividing by 0.
	const bool isLastLevel = !row || row->exp <= 0;
	// Multiplying by 100.f first makes this a float calculation: 50 of 200 gives 25, where
	// integers would give 0 for the fraction.
	return isLastLevel ? 100 : 100.f * role.get_exp() / row->exp;
}
}

void updateRoleInfo(const Hud &town)
{
	constexpr float POWER_SCALE = 0.5f;
	const auto &role = the<RoleController>();
	addCurrencyEffect(town.node("nodeGold"), CurrencyType::eGold);
	addCurrencyEffect(town.node("nodeCoin"), CurrencyType::eCoin);
	addCurrencyEffect(town.node("nodeStren"), CurrencyType::ePs);

	const auto setText = [&](const char *label, const std::string &text) { town.node<Label>(label).setText(text); };
	setText("ttfName", role.get_name());
	setText("ttfGold", format_currency_num(role.get_gold()));
	setText("ttfCoin", format_currency_num(role.get_coin()));
	setText("ttfStrenInfo", std::to_string(role.get_ps()) + "/" + std::to_string(role.get_ps_lim()));
	setText("ttfLv", levelText(role.get_lv()));
	const Node &name = town.node("ttfName");
	// Must come after the name is set, because the level is placed behind the name's current
	// width.
	town.node("ttfLv").setX(name.position().x + name.size().width + LEVEL_GAP);

	Node &power = town.node("nodeTeamPower");
	// The digits are new nodes in each call, so the old ones have to go first or they would
	// overlap.
	power.removeChildren();
	const auto digits = getArtNum("common_zhandouli", role.get_power());
	digits->setScale(POWER_SCALE);
	power.add(digits);

	town.node<Gauge>("expProcessBar").setPercent(getLevelPercent());
}
