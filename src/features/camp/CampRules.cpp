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

std::string formatRewardList(const RewardItems &rewards, const char *separator)
{
	std::string text;
	for(const RewardItem &item : rewards)
		text += translateRewardItemToString(item) + separator + std::to_string(item.num);
	return text;
}

int countBuyableVisitors(int limit, int present)
{
	constexpr int MOST = 6;
	return std::clamp(limit - present, 0, MOST);
}

// Takes a place in an empty row, otherwise the next free place. If all are taken, two visitors share one.
VisitorSpots::Spot VisitorSpots::takeRandomSpot(RandomSource &random)
{
	const int count = rows.size();
	if(!count)
		return {};
	Spot spot{random.fromOneTo(count), random.fromOneTo(COLUMNS)};
	for(int i = 0; i < count; i++)
		if(const int row = (spot.row - 1 + i) % count + 1; !rows[row - 1].visitors)
			return occupySpot({row, spot.column});
	for(int i = 0; i < COLUMNS * count && isTaken(spot); i++)
		spot = spot.column < COLUMNS ? Spot{spot.row, spot.column + 1} : Spot{spot.row % count + 1, 1};
	return occupySpot(spot);
}

VisitorSpots::Spot VisitorSpots::occupySpot(Spot spot)
{
	rows[spot.row - 1].visitors++;
	isTaken(spot) = true;
	return spot;
}

void VisitorSpots::freeSpot(Spot spot)
{
	if(spot == Spot())
		return;
	rows[spot.row - 1].visitors--;
	isTaken(spot) = false;
}
