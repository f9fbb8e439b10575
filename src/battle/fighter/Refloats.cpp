#include "battle/fighter/Refloats.h"

bool Refloats::isBelowLimit(int skillOrTotal, int limit) const
{
	const auto it = counts.find(skillOrTotal);
	return limit <= 0 || it == counts.end() || it->second.times < limit;
}

void Refloats::countRefloat(int skill, int skillLimit)
{
	const auto count = [&](int skillOrTotal, int currentLimit) {
		if(currentLimit <= 0)
			return;
		Count &entry = counts[skillOrTotal];
		entry.times++;
		entry.limit = currentLimit;
	};
	count(skill, skillLimit);
	count(0, limit);
}

void Refloats::onLanded()
{
	std::erase_if(counts, [](auto &it) { return it.second.times >= it.second.limit; });
}
