#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_13.h"

// The bun contest: whether it is on, who was quickest, and what a round brought.
class EatingGameController {
public:
	void start();

	void queryGameInfo();
	void startGame();
	void finishGame(int hundredths, int extra);
	void quitGame(); // he leaves the table

	ContestStatus::Value getGameStatus() const { return status; }
	const DATA_EATING_RANK_ITEM *getRankInfo(int rank) const; // null for nobody

private:
	ContestStatus::Value status{};
	std::vector<DATA_EATING_RANK_ITEM> ranks;
	int key = 0;
	Timer patience; // until the server answers to a result
};
