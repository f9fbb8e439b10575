#include "features/guide/GuideManager.h"
#include "features/skill/SkillController.h"

void GuideManager::start()
{
	learnt = the<Event>().Register(ON_SKILL_ACTIVATED, [this](int skill, int) { guideSkill = skill; });
}
