#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_30.h"
#include <deque>

// Where somebody stands on the board, and what he may do there: player.its<BoardGame>(). A test orders what falls.
struct BoardGame {
	static constexpr int DICE = 10, PRICE = 10, LUCKY_PRICE = 30, BOUGHT = 20; // a day; gold

	std::deque<int> throws; // the next ones; by chance when there are none
	Divination::Value lot{}; // the next

	int round = 1, pos = 1, lucky = 1;
	bool doubles = false; // the next throw
	std::vector<int> opened; // boxes, in this round
	int day = 0; // of the dice that his screen has heard of
	int open = 0; // the kind of cell that waits for an answer
	int key = 0; // of the fight that is on
	SCMD30144 mirror; // his last fight before it, and his best
	int bestPercent = 0, bestTime = 0;
};

struct BoardDay {
	int dice = BoardGame::DICE, bought = 0, tolls = 0, donated = 0;
};
