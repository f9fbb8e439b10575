#pragma once
#include "config/tables/CampCfg.h"
#include "ui/RewardText.h"
#include <array>

class RandomSource;

// What holds in the barracks, whoever looks at them.

// "白-绿-蓝": the lowest quality first, one for each chance.
std::string format_visitor_quality(const std::vector<VisitorChance> &chances);

// "铜钱X300精草料X2", with any sign for "times".
std::string listRewards(const RewardItems &rewards, const char *times);

int visitorsForGold(int limit, int held); // how many come at once; 0 when there is no room

// Where visitors stand in the yard: rows of three places. They keep apart as long as there is room.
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
