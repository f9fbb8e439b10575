#pragma once
#include "config/tables/CampCfg.h"
#include "ui/RewardText.h"
#include <array>

class RandomSource;

// Rules of the barracks that don't depend on a screen.

// The names of the possible qualities, the lowest first, as in "白-绿-蓝". `chances` has an entry for each quality.
std::string format_visitor_quality(const std::vector<VisitorChance> &chances);

// The names and numbers of the rewards, as in "铜钱X300精草料X2". `separator` is the text between name and number.
std::string formatRewardList(const RewardItems &rewards, const char *separator);

// How many new visitors the player can buy at once; 0 if there is no room.
int countBuyableVisitors(int limit, int present);

// The places of the visitors in the yard, in rows of three. New visitors get a place in an empty row if there is one.
class VisitorSpots {
public:
	struct Spot {
		int row = 0, column = 0; // from 1; 0 for no spot
		bool operator==(const Spot &) const = default;
	};
	static constexpr int COLUMNS = 3;

	explicit VisitorSpots(int rows = 0) : rows(rows) {}
	Spot takeRandomSpot(RandomSource &random); // returns no spot if there are no rows
	void freeSpot(Spot spot);

private:
	struct Row {
		int visitors = 0;
		std::array<bool, COLUMNS> taken{};
	};
	Spot occupySpot(Spot spot);
	bool &isTaken(Spot spot) { return rows[spot.row - 1].taken[spot.column - 1]; }
	std::vector<Row> rows;
};
