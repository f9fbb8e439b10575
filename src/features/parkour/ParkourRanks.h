#pragma once
#include "ui/Screen.h"

// The runner's ranking. The server doesn't send it yet, so nothing opens the screen.
struct ParkourRanking {
	struct Runner {
		int rank = 0;
		std::string name;
		int level = 0, career = 0, distance = 0, score = 0;
	};
	std::vector<Runner> rank_players;
	int player_rank = 0;
};

// Shows the ranking as ten lanes. Each mount stands as far along its lane as it ran.
class ParkourRanks : public Screen<ParkourRanks> {
public:
	static constexpr const char *NAME = "ParkourRanks";

	explicit ParkourRanks(std::map<int, ParkourRanking> rankings = {}) : rankings(std::move(rankings)) {}
	void initUI() override;

private:
	void showRankType(int type);

	const std::map<int, ParkourRanking> rankings; // by type, from 1
};
