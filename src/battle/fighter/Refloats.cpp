/*
 * Counts repeated throws per skill and in total; mayRefloat only reads the counts, so a throw uses
 * up a limit only through countRefloat.
 */
#include "battle/fighter/Refloats.h"

void Refloats::Count::add(int currentLimit)
{
	if(currentLimit <= 0)
		return;
	times++;
	limit = currentLimit;
}

bool Refloats::mayRefloat(int skill, int skillLimit) const
{
	const auto count = bySkill.find(skill);
	const int timesBySkill = count == bySkill.end() ? 0 : count->second.times;
	const bool maySkillRefloat = skillLimit <= 0 || timesBySkill < skillLimit;
	const bool mayAnySkillRefloat = limit <= 0 || total.times < limit;
	return maySkillRefloat && mayAnySkillRefloat;
}

void Refloats::countRefloat(int skill, int skillLimit)
{
	bySkill[skill].add(skillLimit);
	total.add(limit);
}

void Refloats::onLanded()
{
	// With a limit of 2, one throw carries over, while two are erased; an unlimited entry stays at
	// 0 of 0 and goes too.
	std::erase_if(bySkill, [](auto &it) { return it.second.hasReachedLimit(); });
	if(total.hasReachedLimit())
		total = {};
}
