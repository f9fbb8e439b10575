#pragma once
#include "config/tables/CampCfg.h"
#include "ui/RewardText.h"
#include <array>

class RandomSource;

// Rules of the barracks that don't depend on a screen.

// "白-绿-蓝": the lowest quality first, one for each chance.
std::string format_visitor_quality(const std::vector<VisitorChance> &chances);

// "铜钱X300精草料X2", with `times` in place of the X.
std::string listRewards(const RewardItems &rewards, const char *times);

int visitorsForGold(int limit, int held); // how many visitors come at once; 0 if there is no room

// The places of the visitors in the yard: rows of three. Visitors get a row to themselves as long as there is an empty
// one.
class VisitorSpots {
public:
	struct Spot {
		int row = 0, column = 0; // from 1
		bool operator==(const Spot &) const = default;
	};
	static constexpr int COLUMNS = 3;

	explicit VisitorSpots(int rows = 0) : rows(rows) {}
	Spot take(RandomSource &random);
	void leave(Spot spot);

private:
	struct Row {
		int visitors = 0;
		std::array<bool, COLUMNS> taken{};
	};
	Spot enter(Spot spot);
	bool &at(Spot spot) { return rows[spot.row - 1].taken[spot.column - 1]; }
	std::vector<Row> rows;
};
