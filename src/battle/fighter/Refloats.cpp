#include "battle/fighter/Refloats.h"

bool Refloats::isBelowLimit(int skillOrTotal, int limit) const
{
	const auto it = counts.find(skillOrTotal);
	return limit <= 0 || it == counts.end() || it->second.times < limit;
}

void Refloats::countRefloat(int skill, int skillLimit)
{
	const auto add = [&](int key, int limit) {
		if(limit > 0)
			counts[key] = {counts[key].times + 1, limit};
	};
	add(skill, skillLimit);
	add(0, limit);
}

void Refloats::onLanded()
{
	std::erase_if(counts, [](auto &it) { return it.second.times >= it.second.limit; });
}
