#pragma once
#include "net/messages/pt_13.h"

// The rankings, as last received from the server.
class RankController {
public:
	void start();
	void request_rank_list();
	void request_champion();

	// A ranking each for the arena, power, level, the ring and the hunt for demons, in this order.
	const std::vector<DATA_RANK_DATA> &getRankInfo() const { return ranks; }
	const RankingChampions &getChampion() const { return champions; }

private:
	std::vector<DATA_RANK_DATA> ranks;
	RankingChampions champions;
};
