/*
 * Edits a copy of the slot choice, which reaches the controller only on saving. Removing a weapon
 * or getting the event from the selection screen changes `slots`, and showSlots then draws the
 * slots anew from it. The map may have gaps while it is edited, but the saved list can't: it is
 * just the weapons in the order of their slots.
 */
#include "features/sacredweapon/SacredWeaponSkillSettingUI.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "features/sacredweapon/SacredWeaponSelectSkillUI.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "ui/AlertManager.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int SKILL_SLOTS = std::size(SacredWeaponController::SKILL_SLOT_ENABLE_LEVELS);
}

void SacredWeaponSkillSettingUI::initUI()
{
	slots = the<SacredWeaponController>().get_skill_slot_setting();
	onButton("onSave", [this] { saveOrAskAboutGaps(); });
	keepSubscription(
		the<Event>().Register(ON_SACRED_WEAPON_SKILL_SETTING_CHANGE,
							  [this](int slot, const DATA_SACRED_WEAPON &weapon) { setSlotWeapon(slot, weapon); }));
	showSlots();
}

void SacredWeaponSkillSettingUI::showSlots()
{
	for(int slot = 1; slot <= SKILL_SLOTS; slot++) {
		Node &slotNode = node("nodeSlot" + std::to_string(slot));
		const int requiredLevel = SacredWeaponController::SKILL_SLOT_ENABLE_LEVELS[slot - 1];
		const bool isUnlocked = the<RoleController>().get_lv() >= requiredLevel;
		const auto weapon = slots.find(slot);
		// A weapon in a locked slot isn't shown, so exactly one of the three nodes below is
		// visible.
		const bool isFilled = isUnlocked && weapon != slots.end();

		const auto banner = Layout::load("ui/sacredWeapon/sacred_weapon_skill_item", {}, slotNode.size());
		banner->node("nodeLocked").setVisible(!isUnlocked);
		banner->node("nodeEmpty").setVisible(isUnlocked && !isFilled);
		banner->node("nodeFilled").setVisible(isFilled);
		banner->node<Label>("ttfOpenLv").setText(text("sacred_weapon.skill_seq_open_lv", requiredLevel));
		for(const char *name : {"sprEmptySlot", "sprFilledSlot"})
			banner->node<Sprite>(name).setFrame("shenbing_zhan" + std::to_string(slot) + ".png");
		if(isFilled)
			showSlotWeapon(*banner, slot, weapon->second);

		// showSlots runs again after each change, so the former banner must go first.
		slotNode.removeChildren();
		slotNode.add(banner->root());
		Button::addClickHandler(banner->node("nodeTap"), [this, slot, isUnlocked, requiredLevel] {
			if(isUnlocked)
				openWeaponChoice(slot);
			else
				showMsg(text("sacred_weapon.skill_seq_not_activated", requiredLevel));
		});
	}
}

void SacredWeaponSkillSettingUI::showSlotWeapon(Layout &banner, int slot, const DATA_SACRED_WEAPON &weapon)
{
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon.base_id);
	if(!row)
		return;
	constexpr float SIZE = 120;
	constexpr bool LEVEL_ON_RIGHT = true;
	showWeaponIcon(banner.node("nodeWeapon"), *row, SIZE);
	addStarsAndLevel(banner.node("nodeWeapon"), weapon, SIZE, LEVEL_ON_RIGHT);
	writeInQualityColor(banner.node<Label>("ttfName"), row->name, row->color);
	showWeaponSkill(banner.node("nodeSkill"), *row, 0.5f);
	const SkillRow *skill = the<SkillCfg>().get(row->skill_id);
	banner.node<Label>("ttfSkill").setText(skill ? skill->name : "");

	Button::addClickHandler(banner.node("btnRemove"), [this, slot] {
		// The weapons after this slot stay where they are, so this can leave a gap.
		slots.erase(slot);
		showSlots();
		ignoreDoubleTap(*dialog()); // a second tap would open the choice of another weapon
	});
}

void SacredWeaponSkillSettingUI::openWeaponChoice(int slot)
{
	SacredWeaponSelectSkillUI::showDlg(slot, slots);
}

// A weapon can be in one slot only.
void SacredWeaponSkillSettingUI::setSlotWeapon(int slot, const DATA_SACRED_WEAPON &weapon)
{
	// Must come before the assignment, or it would remove the new entry too. Moving a weapon from
	// slot 3 to slot 1 empties slot 3 and replaces what was in slot 1.
	std::erase_if(slots, [&](auto &it) { return it.second.base_id == weapon.base_id; });
	slots[slot] = weapon;
	showSlots();
}

// Weapons after an empty slot move up to fill it. The player is asked before that.
void SacredWeaponSkillSettingUI::saveOrAskAboutGaps()
{
	std::vector<int> weapons;
	for(auto &[slot, weapon] : slots)
		weapons.push_back(weapon.base_id);
	const int lastUsedSlot = slots.empty() ? 0 : slots.rbegin()->first;
	// Slots are distinct and start at 1, so the last one equals their number only without gaps:
	// slots 1 and 3 give 3 and 2. With no weapons both are 0, and an empty list is saved without
	// asking.
	const bool hasGaps = lastUsedSlot != int(slots.size());
	if(!hasGaps)
		return saveAndClose(weapons);

	const auto saveWithoutGaps = [this, weapons] {
		// The alert can be answered after this screen has closed, so the callback uses the screen
		// only if it is still the current one. The list is captured by value because the local one
		// is gone by then.
		if(getInstance() == this)
			saveAndClose(weapons);
	};
	showAlert(AlertOKCancel{.content = text("sacred_weapon.save_setting_notice"), .okCallback = saveWithoutGaps});
}

void SacredWeaponSkillSettingUI::saveAndClose(const std::vector<int> &weapons)
{
	the<SacredWeaponController>().save_skill_slot_setting(weapons);
	hideDlg();
}
