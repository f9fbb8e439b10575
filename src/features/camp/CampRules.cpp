/*
 * Formats qualities and rewards as text, limits purchases, and hands out places in the yard.
 * VisitorSpots keeps a count for each row and a mark for each place, which occupySpot and freeSpot
 * update together.
 */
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
	constexpr int MAX_COUNT = 6;
	// With a limit of 10 and 2 present there is room for 8, but only 6 can be bought at once.
	return std::clamp(limit - present, 0, MAX_COUNT);
}

// Takes a place in an empty row, otherwise the next free place. If all are taken, two visitors share one.
VisitorSpots::Spot VisitorSpots::takeRandomSpot(RandomSource &random)
{
	const int rowCount = rows.size();
	if(!rowCount)
		return {};
	const int row = random.fromOneTo(rowCount), column = random.fromOneTo(COLUMNS);

	// Starts at the random row and wraps around: from row 3 of 4 it tries 3, 4, 1, 2.
	for(int i = 0; i < rowCount; i++) {
		const int rowIndex = (row - 1 + i) % rowCount;
		if(!rows[rowIndex].visitors)
			return occupySpot({rowIndex + 1, column});
	}

	Spot spot{row, column};
	// One full round at most, which ends on the first choice again if everything is taken.
	for(int i = 0; i < COLUMNS * rowCount && isTaken(spot); i++) {
		if(spot.column < COLUMNS)
			spot.column++;
		else
			spot = {spot.row % rowCount + 1, 1};
	}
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
	isTaken(spot) = false; // even if another visitor shares the spot
}
