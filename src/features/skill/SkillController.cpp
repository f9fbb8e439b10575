/*
 * Keeps the client's record of the player's skills, of other fighters' equipped skills and of
 * picked-up weapons, and works out whether a skill can be learnt or upgraded. The request methods
 * only send a message and change nothing locally. The handlers that start() installs update the
 * record when the server replies and then trigger events on which screens redraw, so start() has
 * to come before the first request. Weapons are tracked without messages, and a held weapon takes
 * precedence: it hides the fighter's skills and can replace the normal attack.
 */
#include "features/skill/SkillController.h"
#include "config/tables/ChangeWeaponCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/skill/TalentAndSkillUI.h"
#include "features/skill/TalentController.h"
#include "hud/Huds.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "net/messages/pt_21.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/UnwantedTaps.h"

void SkillController::start()
{
	the<Screens>().registerScreen<TalentAndSkillUI>();
	// The callback holds `this` and computes its answer anew on each call, so the controller must
	// outlive the registration.
	the<Functions>().registerCallbacks(
		FunctionIDS::Skill, {.anythingToDo = [this] { return any_skill_can_activate() || any_skill_can_upgrade(); }});
	the<TalentController>().start();

	auto &socket = the<GameSocket>();

	socket.on<SkillList>([this](const SkillList &reply) {
		// The reply replaces the whole record, so skills that it doesn't contain disappear.
		// Pointers from the get_skill_info methods are invalid after this.
		skills.clear();
		for(auto &skill : reply.skill_infos)
			set_skill_info(skill);
		warnAboutDuplicateSlots();
	});

	socket.on<SkillEquipped>([this](const SkillEquipped &reply) {
		// reportResult() comes first, so a refused request changes nothing here.
		if(reportResult(reply) && hasSkill(reply.id))
			onSkillEquipped(reply.id, reply.seq);
	});

	socket.on<SkillUnequipped>([this](const SkillUnequipped &reply) {
		if(!reportResult(reply) || !hasSkill(reply.id))
			return;
		// Slot 0 means that the skill is in no slot.
		skills[reply.id].seq = 0;
		the<Event>().Trigger(ON_LOADED_SKILL_CHANGE);
		showMsg(text("skill.unloadskill_success"));
		ignoreImpatientTap(*the<Theatre>().stage()); // A second tap on the slot would put the skill back in.
	});

	socket.on<SkillUpgraded>([this](const SkillUpgraded &reply) {
		if(!reportResult(reply) || !hasSkill(reply.id))
			return;
		skills[reply.id].level = reply.level;
		the<Event>().Trigger(ON_LOADED_SKILL_CHANGE);
		// A new level changes what can be upgraded next, so the notices are checked too. Equipping
		// a skill doesn't affect that.
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
		showMsg(text("skill.upgradeskill_success"));
	});

	socket.on<SkillLearned>([this](const SkillLearned &reply) {
		// No hasSkill() check is needed here, because onSkillLearnt() writes a complete record
		// even for an unknown id.
		if(reportResult(reply))
			onSkillLearnt(reply.id, reply.seq);
	});

	socket.on<SkillLearnable>([this](const SkillLearnable &message) { onSkillLearnable(message.skill_id); });
}

void SkillController::query_skill()
{
	the<GameSocket>().send(RequestSkills{});
}
void SkillController::load_skill(int skillId, int slot)
{
	// The slot travels as one byte. Slots 1 to 4 fit, but 257 would arrive as 1.
	the<GameSocket>().sendUnlessRepeated(EquipSkill{skillId, uint8_t(slot)});
}
void SkillController::unload_skill(int skillId)
{
	the<GameSocket>().sendUnlessRepeated(UnequipSkill{skillId});
}
void SkillController::upgrade_skill(int skillId)
{
	the<GameSocket>().send(UpgradeSkill{skillId});
}
void SkillController::activate_skill(int skillId)
{
	the<GameSocket>().sendUnlessRepeated(LearnSkill{skillId});
}

// ---------------------------------------------------------------- messages of the server

bool SkillController::hasSkill(int skillId) const
{
	// Handlers ask this before they index `skills`, because operator[] would silently create an
	// empty record for an unknown id.
	if(!skills.contains(skillId))
		ccwarn("the player has no skill %d", skillId);
	return skills.contains(skillId);
}

void SkillController::onSkillEquipped(int skillId, int slot)
{
	// A slot holds one skill, so its current owner is taken out first. With A in slot 2 and B in
	// slot 1, equipping B in slot 2 sets A to 0 and B to 2, which leaves slot 1 empty. The new
	// slot must be set after the loop, or the loop would clear it again.
	for(auto &[id, skill] : skills) {
		if(skill.seq == slot)
			skill.seq = 0;
	}
	skills[skillId].seq = slot;
	the<Event>().Trigger(ON_LOADED_SKILL_CHANGE);
	showMsg(text("skill.loadskill_success"));
	ignoreImpatientTap(*the<Theatre>().stage()); // A second tap on the slot would take the skill out again.
}

void SkillController::onSkillLearnt(int skillId, int slot)
{
	// This overwrites the whole record, so fields that aren't named here fall back to their
	// defaults.
	set_skill_info({.id = skillId, .level = 1, .activated = 1, .seq = uint8_t(slot)});
	warnAboutDuplicateSlots();
	// The record is stored before this, since listeners read it. ON_LOADED_SKILL_CHANGE isn't
	// triggered, which lets the skill screen play its animation before it redraws.
	the<Event>().Trigger(ON_SKILL_ACTIVATED, skillId, slot);
	the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
}

void SkillController::onSkillLearnable(int skillId)
{
	newLearnableSkills.insert(skillId);
	// Only the latest skill waits for a notice. If 11 and then 12 become learnable outside the
	// town, only 12 is announced later, though both are in `newLearnableSkills`.
	pendingNoticeSkill = skillId;
	if(the<Huds>().at(HudKind::town))
		check_skill_activate_notice();
}

void SkillController::check_skill_activate_notice()
{
	// The pending id is cleared before the event, so a listener that calls this method again can't
	// announce the same skill twice. 0 means that nothing is pending.
	const int skillId = pendingNoticeSkill;
	pendingNoticeSkill = 0;
	if(skillId)
		the<Event>().Trigger(ON_SKILL_ACTIVATABLE_NOTICE, skillId);
}

void SkillController::warnAboutDuplicateSlots() const
{
	// This only logs and repairs nothing. With a duplicate slot, get_skill_info_by_seq() returns
	// the skill with the lowest id. Slot 0 is left out because many skills may share it.
	std::set<int> usedSlots;
	for(auto &[id, skill] : skills) {
		if(!skill.seq)
			continue;
		const bool isNewSlot = usedSlots.insert(skill.seq).second;
		if(!isNewSlot)
			ccwarn("warning: duplicate seq %d", skill.seq);
	}
}

// ---------------------------------------------------------------- looking up skills

const SkillInfo *SkillController::get_skill_info_by_id(int skillId) const
{
	const auto it = skills.find(skillId);
	// The pointer leads into the map, so it shows later changes to the skill but must not be kept
	// beyond a new skill list.
	return it == skills.end() ? nullptr : &it->second;
}

const SkillInfo *SkillController::get_skill_info_by_seq(int slot) const
{
	// Without this check, the search for 0 would return the first skill that is in no slot.
	if(!slot)
		return nullptr;
	const auto it = std::find_if(skills.begin(), skills.end(), [&](auto &entry) { return entry.second.seq == slot; });
	return it == skills.end() ? nullptr : &it->second;
}

void SkillController::setOtherRoleSkillInfoList(ObjId playerId, const std::vector<SkillInfo> &skillInfos)
{
	// Entries are added or overwritten slot by slot. A slot that the list doesn't mention keeps
	// its earlier skill.
	for(auto &skill : skillInfos) {
		if(skill.seq > 0 && isLearnt(skill))
			setOtherRoleSkillInfo(playerId, skill.seq, skill);
	}
}

const SkillInfo *SkillController::get_skill_info_by_ui_slot(ObjId fighterId, int button) const
{
	if(query_change_weapon(fighterId).durability > 0)
		return nullptr;

	// Buttons are numbered upwards from eAttack: eAttack + 2 is slot 2. For eAttack itself the
	// slot is 0, which gives null for the player.
	const int slot = button - EventType::eAttack;
	if(fighterId == the<RoleController>().getRoleID())
		return get_skill_info_by_seq(slot);

	const auto playerSkills = otherPlayersSkills.find(fighterId);
	if(playerSkills == otherPlayersSkills.end())
		return nullptr;
	const auto it = playerSkills->second.find(slot);
	return it == playerSkills->second.end() ? nullptr : &it->second;
}

int SkillController::get_normal_attack_id(ObjId fighterId, int career) const
{
	const auto heldWeapon = query_change_weapon(fighterId);
	// The career's own attack is used without a weapon, and also if the table has no row for the
	// weapon.
	const ChangeWeaponRow *row = heldWeapon.durability > 0 ? the<ChangeWeaponCfg>().get(heldWeapon.cwId) : nullptr;
	return row ? row->skillId : the<SkillCfg>().getNormalAttackId(career);
}

// ---------------------------------------------------------------- picked-up weapons

SkillController::WeaponExchange SkillController::change_weapon(ObjId fighterId, int cwId, int durability)
{
	// The new weapon is checked before anything changes. An id without a row, or a row without a
	// positive durability, leaves the current weapon in the fighter's hand and returns an empty
	// result.
	const ChangeWeaponRow *row = cwId ? the<ChangeWeaponCfg>().get(cwId) : nullptr;
	if(cwId && (!row || row->durability <= 0))
		return {};

	// This must be a copy, because the entry is erased next and the caller still gets the old
	// weapon back.
	const HeldWeapon previousWeapon = query_change_weapon(fighterId);
	heldWeapons.erase(fighterId);
	if(!row)
		return {0, previousWeapon};

	// For a weapon with 5 uses in the table, a durability of 3 gives 3 uses, and 0 or less gives
	// 5.
	const int uses = durability > 0 ? durability : row->durability;
	heldWeapons[fighterId] = {cwId, uses};
	return {uses, previousWeapon};
}

int SkillController::use_change_weapon(ObjId fighterId)
{
	const auto heldWeapon = heldWeapons.find(fighterId);
	if(heldWeapon == heldWeapons.end())
		return 0;

	heldWeapon->second.durability--;
	// The count is copied because erasing the entry invalidates the iterator. The last use removes
	// the weapon and returns 0, the same result as for a fighter without one.
	const int usesLeft = heldWeapon->second.durability;
	if(usesLeft <= 0)
		heldWeapons.erase(heldWeapon);
	return std::max(usesLeft, 0);
}

HeldWeapon SkillController::query_change_weapon(ObjId fighterId) const
{
	const auto heldWeapon = heldWeapons.find(fighterId);
	return heldWeapon == heldWeapons.end() ? HeldWeapon() : heldWeapon->second;
}

// ---------------------------------------------------------------- what can be learnt or upgraded

SkillCheck SkillController::checkRequirements(int skillId, int level) const
{
	// Reports only the first lack, in the order level, coins, experience. A hero of level 10 who
	// needs level 12 and more coins gets eLevel. Having exactly the required amount is enough.
	const auto &role = the<RoleController>();
	const SkillLevelRow *levelRow = the<SkillCfg>().getSkillLevel(skillId, level);
	// These cases are impossible for reasons other than a lack, so `missingResource` stays empty.
	if(!levelRow || skillId == the<SkillCfg>().getNormalAttackId(role.get_career()))
		return {};
	if(levelRow->learnLevel > role.get_lv())
		return {false, LackOfResType::eLevel};
	if(levelRow->learnCoin > role.get_coin())
		return {false, LackOfResType::eCoin};
	if(levelRow->learnEnergy > role.get_experience())
		return {false, LackOfResType::eExperience};
	return {true};
}

SkillCheck SkillController::check_if_skill_can_upgrade(int skillId) const
{
	const SkillInfo *skill = get_skill_info_by_id(skillId);
	if(!skill || !isLearnt(*skill) || skill->level >= the<SkillCfg>().getMaxSkillLevel(skillId))
		return {};
	// The requirements stand in the row of the level to be reached: a skill on level 3 is checked
	// against level 4.
	return checkRequirements(skillId, skill->level + 1);
}

SkillCheck SkillController::check_if_skill_can_activate(int skillId) const
{
	const SkillInfo *skill = get_skill_info_by_id(skillId);
	if(!skill || isLearnt(*skill) || skill->level >= the<SkillCfg>().getMaxSkillLevel(skillId))
		return {};
	return checkRequirements(skillId, 1);
}

bool SkillController::any_skill_can_upgrade() const
{
	return std::any_of(skills.begin(), skills.end(),
					   [&](auto &entry) { return check_if_skill_can_upgrade(entry.first).isPossible; });
}

bool SkillController::any_skill_can_activate() const
{
	return std::any_of(skills.begin(), skills.end(),
					   [&](auto &entry) { return check_if_skill_can_activate(entry.first).isPossible; });
}
