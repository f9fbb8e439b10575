#pragma once
#include "core/Event.h"
#include "net/messages/Records.h"
#include <optional>
#include <set>

using SkillInfo = DATA_SKILL_INFO;
inline bool isLearnt(const SkillInfo &skill)
{
	return skill.activated == 1;
}

inline constexpr EventName<> ON_LOADED_SKILL_CHANGE{"ON_LOADED_SKILL_CHANGE"};
inline constexpr EventName<int, int> ON_SKILL_ACTIVATED{"ON_SKILL_ACTIVATED"}; // skill id, slot
// id of a skill that has become learnable
inline constexpr EventName<int> ON_SKILL_ACTIVATABLE_NOTICE{"ON_SKILL_ACTIVATABLE_NOTICE"};

// A weapon that was picked up in a battle.
struct HeldWeapon {
	int cwId = 0; // id of the weapon in ChangeWeaponCfg; 0 for no weapon
	int durability = 0; // uses left
};

// Whether a skill can be learnt or upgraded. If only the hero's level or a resource is too low, `missingResource` is
// its LackOfResType.
struct SkillCheck {
	bool isPossible = false;
	std::optional<int> missingResource;
	explicit operator bool() const { return isPossible; }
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

	void setOtherRoleSkillInfo(ObjId playerId, int slot, const SkillInfo &skill)
	{
		otherPlayersSkills[playerId][slot] = skill;
	}
	// stores only learnt skills that have a slot
	void setOtherRoleSkillInfoList(ObjId playerId, const std::vector<SkillInfo> &skillInfos);

	// The skill that a fighter uses with `button`, which is an EventType. Null while the fighter holds a picked-up
	// weapon.
	const SkillInfo *get_skill_info_by_ui_slot(ObjId fighterId, int button) const;
	int get_normal_attack_id(ObjId fighterId, int career) const;

	// Gives the fighter a picked-up weapon, or with id 0 takes the current one away. Returns the previous weapon,
	// and the number of uses of the new one: `durability`, or if that is 0, the usual number for this weapon.
	struct WeaponExchange {
		int durability = 0;
		HeldWeapon previousWeapon;
	};
	WeaponExchange change_weapon(ObjId fighterId, int cwId, int durability);
	int use_change_weapon(ObjId fighterId); // counts one use of the weapon and returns the uses left
	HeldWeapon query_change_weapon(ObjId fighterId) const;
	void clear_change_weapon() { heldWeapons.clear(); }

	SkillCheck check_if_skill_can_upgrade(int skillId) const;
	SkillCheck check_if_skill_can_activate(int skillId) const;
	bool any_skill_can_upgrade() const;
	bool any_skill_can_activate() const;

	void check_skill_activate_notice(); // announces a skill that became learnable while the player was not in town
	std::set<int> &getNewAcitivalbelSkills() { return newLearnableSkills; }

private:
	void onSkillEquipped(int skillId, int slot);
	void onSkillLearnt(int skillId, int slot);
	void onSkillLearnable(int skillId);
	bool hasSkill(int skillId) const;
	void warnAboutDuplicateSlots() const;
	SkillCheck checkRequirements(int skillId, int level) const;

	std::map<int, SkillInfo> skills;
	std::map<ObjId, std::map<int, SkillInfo>> otherPlayersSkills;
	std::map<ObjId, HeldWeapon> heldWeapons;
	std::set<int> newLearnableSkills;
	int pendingNoticeSkill = 0;
};
