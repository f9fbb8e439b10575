#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_13.h"

// The bun contest: whether it is open, its ranking, and the messages of a round.
class EatingGameController {
public:
	void start();

	void queryGameInfo();
	void startGame();
	void finishGame(int usedHundredths, int bonusStamina);
	void quitGame(); // tells the server that the player has left the table

	ContestStatus::Value getGameStatus() const { return status; }
	const DATA_EATING_RANK_ITEM *getRankInfo(int rank) const; // null if nobody holds that rank

private:
	ContestStatus::Value status{};
	std::vector<DATA_EATING_RANK_ITEM> ranks;
	int key = 0; // the server expects this key with the result of the round
	Timer replyTimeout;
};
