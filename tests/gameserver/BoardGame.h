#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_30.h"
#include <deque>

// A player's state on the board: player.its<BoardGame>(). Tests can order the next throws.
struct BoardGame {
	// Free dice a day, prices in gold, dice that can be bought a day.
	static constexpr int DICE = 10, PRICE = 10, LUCKY_PRICE = 30, BOUGHT = 20;

	std::deque<int> throws; // the next ones, random if empty
	Divination::Value lot{}; // the next one, random if 0

	int round = 1, pos = 1, lucky = 1;
	bool doubles = false; // the next throw counts twice
	std::vector<int> opened; // cells of the boxes opened in this round
	int day = 0; // on which the client was last told its number of dice
	int open = 0; // type of the cell that waits for the player's decision
	int key = 0; // of the current fight, 0 for none
	SCMD30144 mirror; // result of the last fight against a mirror image; the best one follows
	int bestPercent = 0, bestTime = 0;
};

struct BoardDay {
	int dice = BoardGame::DICE, bought = 0, tolls = 0, donated = 0;
};
