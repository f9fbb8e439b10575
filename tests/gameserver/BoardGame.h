#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_30.h"
#include <deque>

// A player's state in the board game. Tests can set the results of the next throws.
struct BoardGame {
	// The prices are in gold. MAX_PURCHASES is the number of dice that can be bought per day.
	static constexpr int DICE_PER_DAY = 10, DICE_PRICE = 10, LUCKY_DICE_PRICE = 30, MAX_PURCHASES = 20;

	std::deque<int> nextThrows; // results of the next throws; random if empty
	Divination::Value nextDivination{}; // result of the next divination; random if 0

	int round = 1, cell = 1, luckyDice = 1;
	bool doublesNextThrow = false; // the next throw counts twice
	std::vector<int> openedBoxes; // cells of the boxes opened in this round
	int diceReportedOn = 0; // day on which the client last received the number of its dice
	int pendingCellType = 0; // type of the cell that waits for the player's decision
	int fightKey = 0; // key of the current fight, 0 for none
	// The last and the best result of the fights against a mirror image.
	MirrorDuelState lastMirrorResult;
	int bestPercent = 0, bestTime = 0;
};

struct BoardDay {
	int dice = BoardGame::DICE_PER_DAY, boughtDice = 0, tollsPaid = 0, donations = 0;
};
