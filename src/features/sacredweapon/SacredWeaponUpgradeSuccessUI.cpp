#include "features/sacredweapon/SacredWeaponUpgradeSuccessUI.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "ui/widgets/Button.h"

namespace {
constexpr struct {
	const char *column, *gain;
	int64_t (*of)(const DATA_BATTLE_ATTR &);
} GAINS[] = {{"Attack", "sacred_weapon.attack_attr_add", [](auto &ba) -> int64_t { return ba.total_attack; }},
			 {"Defence", "sacred_weapon.defence_attr_add", [](auto &ba) -> int64_t { return ba.total_defence; }},
			 {"Hp", "sacred_weapon.hp_attr_add", [](auto &ba) -> int64_t { return ba.hp; }}};
}

void SacredWeaponUpgradeSuccessUI::initUI()
{
	node("ttfTitleStar").setVisible(growth == star);
	node("ttfTitleLevel").setVisible(growth == level);
	node("nodeGains").setVisible(growth == star);
	showWeaponRow("Before", before);
	showWeaponRow("Now", now);
	for(auto &column : GAINS)
		node<Label>("ttfGain" + std::string(column.column))
			.setText(text(column.gain, column.of(now.battle_attr) - column.of(before.battle_attr)));
}

void SacredWeaponUpgradeSuccessUI::showWeaponRow(const std::string &row, const DATA_SACRED_WEAPON &weapon)
{
	for(auto &column : GAINS)
		node<Label>("ttf" + row + column.column).setText(std::to_string(column.of(weapon.battle_attr)));
	node<Label>("ttf" + row + "Lv").setText(growth == star ? "LV" + std::to_string(weapon.star) : "");
	const SacredWeaponRow *look = the<SacredWeaponCfg>().get(weapon.base_id);
	if(!look)
		return;
	Node &icon = node("node" + row);
	if(growth == star)
		showWeaponSkill(icon, *look, 0.8f);
	else {
		constexpr float SIZE = 72;
		showWeaponIcon(icon, *look, SIZE);
		addStarsAndLevel(icon, weapon, SIZE);
	}
	Button::addClickHandler(node("tap" + row),
							[this, look, &weapon, row] { showWeaponSkillTip(*look, &weapon, node("tap" + row)); });
}
