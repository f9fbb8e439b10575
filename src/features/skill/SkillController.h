#pragma once
#include "core/Event.h"
#include "net/messages/Records.h"
#include <optional>
#include <set>

using SkillInfo = DATA_SKILL_INFO;

inline constexpr EventName<> ON_LOADED_SKILL_CHANGE{"ON_LOADED_SKILL_CHANGE"};
inline constexpr EventName<int, int> ON_SKILL_ACTIVATED{"ON_SKILL_ACTIVATED"}; // the skill and its slot
inline constexpr EventName<int> ON_SKILL_ACTIVATABLE_NOTICE{"ON_SKILL_ACTIVATABLE_NOTICE"}; // can be learnt now

// A weapon that was picked up in a battle.
struct HeldWeapon {
	int cwId = 0; // in ChangeWeaponCfg, 0 for none
	int durability = 0; // so many uses are left
};

// What can be done with a skill, and if not, what alone is lacking (LackOfResType). Level is a kind of its own, 0.
struct SkillCheck {
	bool can = false;
	std::optional<int> lacks;
	explicit operator bool() const { return can; }
};

// The skills of the player, those of whoever he fights, and the weapons that were picked up.
class SkillController {
public:
	void start();

	void query_skill();
	void load_skill(int skillId, int slot); // 1 to 4
	void unload_skill(int skillId);
	void upgrade_skill(int skillId);
	void activate_skill(int skillId); // learns it

	// The player's own: all of his career, learnt or not.
	const std::map<int, SkillInfo> &get_all_skill_infos() const { return skills; }
	const SkillInfo *get_skill_info_by_id(int skillId) const;
	const SkillInfo *get_skill_info_by_seq(int slot) const;
	void set_skill_info(const SkillInfo &skill) { skills[skill.id] = skill; }

	// Those of others, by their player ids.
	void setOtherRoleSkillInfo(ObjId who, int slot, const SkillInfo &skill) { others[who][slot] = skill; }
	void setOtherRoleSkillInfoList(ObjId who, const std::vector<SkillInfo> &list); // those learnt and in a slot

	// What a fighter's button does, by its event. None while he holds a weapon that he picked up.
	const SkillInfo *get_skill_info_by_ui_slot(ObjId who, int button) const;
	int get_normal_attack_id(ObjId who, int career) const;

	// Gives the weapon, or none for id 0, and tells how many uses the new one has and which was held before. Without a
	// number of uses it has its usual one.
	struct Exchange {
		int durability = 0;
		HeldWeapon before;
	};
	Exchange change_weapon(ObjId who, int cwId, int durability);
	int use_change_weapon(ObjId who); // once; how many uses are left
	HeldWeapon query_change_weapon(ObjId who) const;
	void clear_change_weapon() { weapons.clear(); }

	SkillCheck check_if_skill_can_upgrade(int skillId) const;
	SkillCheck check_if_skill_can_activate(int skillId) const;
	bool any_skill_can_upgrade() const;
	bool any_skill_can_activate() const;

	void check_skill_activate_notice(); // tells the town of the skill that became learnable meanwhile
	std::set<int> &getNewAcitivalbelSkills() { return announced; }

private:
	void loaded(int skillId, int slot);
	void learnt(int skillId, int slot);
	void announce(int skillId);
	bool knows(int skillId) const;
	void warnOfSharedSlots() const;
	SkillCheck affords(int skillId, int level) const;

	std::map<int, SkillInfo> skills;
	std::map<ObjId, std::map<int, SkillInfo>> others;
	std::map<ObjId, HeldWeapon> weapons;
	std::set<int> announced;
	int pendingNotice = 0;
};
