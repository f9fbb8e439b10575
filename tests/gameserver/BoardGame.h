#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_30.h"
#include <deque>

// A player's state in the board game. Tests can set the results of the next throws.
struct BoardGame {
	// Free dice per day; prices of a normal and a lucky die in gold; dice that can be bought per day.
	static constexpr int DICE = 10, PRICE = 10, LUCKY_PRICE = 30, BOUGHT = 20;

	std::deque<int> throws; // results of the next throws; random if empty
	Divination::Value lot{}; // result of the next divination; random if 0

	int round = 1, pos = 1, lucky = 1;
	bool doubles = false; // the next throw counts twice
	std::vector<int> opened; // cells of the boxes opened in this round
	int day = 0; // when the client last received the number of its dice
	int open = 0; // type of the cell that waits for the player's decision
	int key = 0; // key of the current fight, 0 for none
	SCMD30144 mirror; // result of the last fight against a mirror image; the best result is below
	int bestPercent = 0, bestTime = 0;
};

struct BoardDay {
	int dice = BoardGame::DICE, bought = 0, tolls = 0, donated = 0;
};
