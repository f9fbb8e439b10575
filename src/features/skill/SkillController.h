#pragma once
#include "core/Event.h"
#include "net/messages/Records.h"
#include <optional>
#include <set>

using SkillInfo = DATA_SKILL_INFO;

inline constexpr EventName<> ON_LOADED_SKILL_CHANGE{"ON_LOADED_SKILL_CHANGE"};
inline constexpr EventName<int, int> ON_SKILL_ACTIVATED{"ON_SKILL_ACTIVATED"}; // skill id, slot
// id of a skill that has become learnable
inline constexpr EventName<int> ON_SKILL_ACTIVATABLE_NOTICE{"ON_SKILL_ACTIVATABLE_NOTICE"};

// A weapon that was picked up in a battle.
struct HeldWeapon {
	int cwId = 0; // id of the weapon in ChangeWeaponCfg; 0 for no weapon
	int durability = 0; // uses left
};

// Whether a skill can be learnt or upgraded. If only the hero's level or a resource is too low, `lacks` says which: it
// is a LackOfResType.
struct SkillCheck {
	bool can = false;
	std::optional<int> lacks;
	explicit operator bool() const { return can; }
};

// The player's skills, the skills of other players in a fight, and the weapons that fighters have picked up.
class SkillController {
public:
	void start();

	void query_skill();
	void load_skill(int skillId, int slot); // slots 1 to 4
	void unload_skill(int skillId);
	void upgrade_skill(int skillId);
	void activate_skill(int skillId); // learns the skill

	// The player's own skills: all skills of the career, learnt or not.
	const std::map<int, SkillInfo> &get_all_skill_infos() const { return skills; }
	const SkillInfo *get_skill_info_by_id(int skillId) const;
	const SkillInfo *get_skill_info_by_seq(int slot) const;
	void set_skill_info(const SkillInfo &skill) { skills[skill.id] = skill; }

	// Skills of other players, by player id.
	void setOtherRoleSkillInfo(ObjId who, int slot, const SkillInfo &skill) { others[who][slot] = skill; }
	// stores only learnt skills that have a slot
	void setOtherRoleSkillInfoList(ObjId who, const std::vector<SkillInfo> &list);

	// The skill that a fighter uses with this button, an EventType. Null while the fighter holds a picked-up weapon.
	const SkillInfo *get_skill_info_by_ui_slot(ObjId who, int button) const;
	int get_normal_attack_id(ObjId who, int career) const;

	// Gives the fighter a picked-up weapon, or with id 0 takes the current one away. Returns the uses of the new weapon
	// and the previous weapon. With a durability of 0 the new weapon has its usual number of uses.
	struct Exchange {
		int durability = 0;
		HeldWeapon before;
	};
	Exchange change_weapon(ObjId who, int cwId, int durability);
	int use_change_weapon(ObjId who); // counts one use of the weapon and returns the uses left
	HeldWeapon query_change_weapon(ObjId who) const;
	void clear_change_weapon() { weapons.clear(); }

	SkillCheck check_if_skill_can_upgrade(int skillId) const;
	SkillCheck check_if_skill_can_activate(int skillId) const;
	bool any_skill_can_upgrade() const;
	bool any_skill_can_activate() const;

	void check_skill_activate_notice(); // announces a skill that became learnable while the player was not in town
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
