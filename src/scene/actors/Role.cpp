#include "scene/actors/Role.h"
#include "battle/fighter/Act.h"
#include "features/skill/SkillController.h"

void Role::did(const Act &act)
{
	if(act.state == ObjState::eRECOVER)
		invulnerable.extend(SAFE_ON_ITS_FEET);
}

std::optional<SlotSkill> Role::getSkillInfoFromSlot(int slot) const
{
	if(slot == EventType::eAttack)
		return SlotSkill{getNormalAttackId()};
	const auto *skill = the<SkillController>().get_skill_info_by_ui_slot(getInstID(), slot);
	return skill ? std::optional(SlotSkill{skill->id, skill->level, {}}) : std::nullopt;
}

int Role::getNormalAttackId() const
{
	return the<SkillController>().get_normal_attack_id(getInstID(), mCareer);
}
