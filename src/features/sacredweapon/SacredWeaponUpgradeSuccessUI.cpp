/*
 * Compares two snapshots of one weapon, taken before and after it gained a star or a level. One
 * table of attributes drives the value columns of both rows and the labels with the differences,
 * so a new attribute needs one entry there and nodes to match. The kind of growth decides the
 * title, the skill level text and the picture in each row.
 */
#include "features/sacredweapon/SacredWeaponUpgradeSuccessUI.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "ui/widgets/Button.h"

namespace {
// The name completes three node names: "Hp" leads to ttfBeforeHp, ttfNowHp and ttfGainHp.
constexpr struct {
	const char *name; // suffix in the names of nodes
	const char *gainText;
	int64_t (*getValue)(const DATA_BATTLE_ATTR &);
} COLUMNS[] = {{"Attack", "sacred_weapon.attack_attr_add", [](auto &ba) -> int64_t { return ba.total_attack; }},
			   {"Defence", "sacred_weapon.defence_attr_add", [](auto &ba) -> int64_t { return ba.total_defence; }},
			   {"Hp", "sacred_weapon.hp_attr_add", [](auto &ba) -> int64_t { return ba.hp; }}};
}

void SacredWeaponUpgradeSuccessUI::initUI()
{
	node("ttfTitleStar").setVisible(growth == star);
	node("ttfTitleLevel").setVisible(growth == level);
	node("nodeGains").setVisible(growth == star);
	showWeaponRow("Before", oldState);
	showWeaponRow("Now", newState);
	for(auto &column : COLUMNS) {
		const int64_t gain = column.getValue(newState.battle_attr) - column.getValue(oldState.battle_attr);
		node<Label>("ttfGain" + std::string(column.name)).setText(text(column.gainText, gain));
	}
}

void SacredWeaponUpgradeSuccessUI::showWeaponRow(const std::string &row, const DATA_SACRED_WEAPON &weapon)
{
	for(auto &column : COLUMNS)
		node<Label>("ttf" + row + column.name).setText(std::to_string(column.getValue(weapon.battle_attr)));
	node<Label>("ttf" + row + "Lv").setText(growth == star ? "LV" + std::to_string(weapon.star) : "");

	const SacredWeaponRow *weaponRow = the<SacredWeaponCfg>().get(weapon.base_id);
	// The numbers are written by now, so an unknown weapon loses just its picture and its tip.
	if(!weaponRow)
		return;
	Node &icon = node("node" + row);
	if(growth == star) {
		showWeaponSkill(icon, *weaponRow, 0.8f);
	} else {
		constexpr float SIZE = 72;
		showWeaponIcon(icon, *weaponRow, SIZE);
		addStarsAndLevel(icon, weapon, SIZE);
	}
	// The handler keeps a reference to the weapon. This works because initUI() passes members of
	// this screen; a temporary would be gone by the time of the tap.
	Button::addClickHandler(node("tap" + row), [this, weaponRow, &weapon, row] {
		showWeaponSkillTip(*weaponRow, &weapon, node("tap" + row));
	});
}
