/*
 * Shows the weapons in a paged grid, owned ones first, and lets the player tap one for the slot.
 * The choice goes to the setting screen as an event, and this screen then closes; it changes
 * neither its own copy of the slots nor the controller. Weapons that sit in a slot are ticked, and
 * they ignore taps unless there is an empty slot before them.
 */
#include "features/sacredweapon/SacredWeaponSelectSkillUI.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "features/sacredweapon/SacredWeaponActivateUI.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int SKILL_COLUMNS = 4, SKILL_ROWS = 2;
constexpr int MIN_PAGES = 2;
}

void SacredWeaponSelectSkillUI::initUI()
{
	weapons = &List<int>::createIn(
		node("nodeList"),
		{.repeat_x = SKILL_COLUMNS, .repeat_y = SKILL_ROWS, .direction = DIRECTION_VERTICAL, .align_page = true});
	weapons->renderItemHandler = [this](ListItem &cell, int weapon) { renderWeapon(cell, weapon); };
	weapons->clickItemHandler = [this](int weapon, ListTap) { selectWeapon(weapon); };

	std::vector<int> weaponIds;
	constexpr bool BY_QUALITY_ONLY = false;
	const auto [owned, missing] = sortWeapons(BY_QUALITY_ONLY);
	for(auto *row : owned)
		weaponIds.push_back(row->id);
	for(auto *row : missing)
		weaponIds.push_back(row->id);
	const size_t places = SKILL_COLUMNS * SKILL_ROWS * MIN_PAGES;
	// The added ids are 0, which stands for an empty place. 5 weapons give 16 entries with 11
	// empty places, so both pages are full; more than 16 weapons are all kept.
	weaponIds.resize(std::max(weaponIds.size(), places)); // adds empty places
	weapons->set_data(std::move(weaponIds));
}

void SacredWeaponSelectSkillUI::renderWeapon(ListItem &cell, int weaponId) const
{
	constexpr float SIZE = 92;
	constexpr Rgb UNAVAILABLE_COLOR{50, 50, 50};
	cell.addNew<Panel>("common_row.png", Size{118, 118});
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weaponId);
	if(!row) {
		cell.addNew<Sprite>("shenbing_diwen1.png");
		return;
	}

	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weaponId);
	const auto icon = createGoodIcon(row->icon, {.size = {SIZE, SIZE}, .glow = false});
	cell.add(icon);
	const bool isInSlot = isInAnySlot(weaponId);
	if(!own || isInSlot) {
		for(Sprite *sprite : {icon->tipsMarker, icon->picture}) {
			if(sprite)
				sprite->setColor(UNAVAILABLE_COLOR);
		}
	}

	if(own) {
		addStarsAndLevel(cell.addNew<Node>(), *own, SIZE);
	} else {
		auto &label = cell.addNew<Label>(text("sacredWeapon.not_activity"), TextStyle{.size = 24, .outline = 2});
		label.setColor(colorOnDarkBackground(Color::RED));
	}

	if(isInSlot) {
		auto &tick = cell.addNew<Sprite>("shenbing_dagou.png");
		tick.setScale(0.8f);
		tick.setPosition(SIZE * 0.36f, SIZE * 0.36f);
	}
}

bool SacredWeaponSelectSkillUI::isInAnySlot(int weaponId) const
{
	return std::ranges::any_of(slots, [&](auto &it) { return it.second.base_id == weaponId; });
}

// A weapon after an empty slot is ticked like the others, but can still be chosen. It then moves to the new slot, so
// the player can fill the gap without removing the weapon first.
bool SacredWeaponSelectSkillUI::isInSlotWithoutGapBefore(int weaponId) const
{
	// The map goes through the slots in ascending order. With weapons in slots 1 and 3, the first
	// is found at once, but slot 3 comes when 2 is expected, so its weapon can still be chosen.
	int expectedSlot = 1;
	for(auto &[usedSlot, weapon] : slots) {
		if(usedSlot != expectedSlot)
			return false;
		if(weapon.base_id == weaponId)
			return true;
		expectedSlot++;
	}
	return false;
}

void SacredWeaponSelectSkillUI::selectWeapon(int weaponId)
{
	if(!weaponId || isInSlotWithoutGapBefore(weaponId))
		return;
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weaponId);
	// A weapon that the player lacks leads to the screen where it can be activated, and no choice
	// is made.
	if(!own) {
		SacredWeaponActivateUI::showDlg(weaponId);
		return;
	}
	// The setting screen copies the weapon into its slots when it gets this event, and saves it
	// later.
	the<Event>().Trigger(ON_SACRED_WEAPON_SKILL_SETTING_CHANGE, slot, *own);
	hideDlg();
}
