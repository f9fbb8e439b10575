#include "features/camp/CampRules.h"
#include "core/Random.h"
#include <algorithm>

std::string format_visitor_quality(const std::vector<VisitorChance> &chances)
{
	constexpr const char *NAMES[] = {"白", "绿", "蓝", "紫", "橙"};
	std::string text;
	for(size_t i = 0; i < std::min(chances.size(), std::size(NAMES)); i++)
		text += (i ? "-" : "") + std::string(NAMES[i]);
	return text;
}

std::string listRewards(const RewardItems &rewards, const char *times)
{
	std::string text;
	for(const RewardItem &item : rewards)
		text += translateRewardItemToString(item) + times + std::to_string(item.num);
	return text;
}

int visitorsForGold(int limit, int held)
{
	constexpr int MOST = 6;
	return std::clamp(limit - held, 0, MOST);
}

// Takes a place in an empty row, otherwise the next free place. If all are taken, two visitors share one.
VisitorSpots::Spot VisitorSpots::take(RandomSource &random)
{
	const int count = rows.size();
	if(!count)
		return {};
	Spot spot{random.fromOneTo(count), random.fromOneTo(COLUMNS)};
	for(int i = 0; i < count; i++)
		if(const int row = (spot.row - 1 + i) % count + 1; !rows[row - 1].visitors)
			return enter({row, spot.column});
	for(int i = 0; i < COLUMNS * count && at(spot); i++)
		spot = spot.column < COLUMNS ? Spot{spot.row, spot.column + 1} : Spot{spot.row % count + 1, 1};
	return enter(spot);
}

VisitorSpots::Spot VisitorSpots::enter(Spot spot)
{
	rows[spot.row - 1].visitors++;
	at(spot) = true;
	return spot;
}

void VisitorSpots::leave(Spot spot)
{
	if(spot == Spot())
		return;
	rows[spot.row - 1].visitors--;
	at(spot) = false;
}
