#pragma once
#include <memory>
#include <string>

class Node;

// A fight on a ladder as the player's reports tell it. Those of all ladders are alike.
struct FightReport {
	std::string opponent;
	bool mine = false, won = false; // he was the challenger
	int oldRank = 0, newRank = 0;

	template <class Told>
	FightReport(const Told &told)
		: opponent(told.defender_name), mine(told.fight_flag == 1), won(told.fight_result == 1), oldRank(told.old_rank),
		  newRank(told.new_rank)
	{
	}
};

// In one line, from the left end of its node: who challenged whom, who won, and what it did to the player's rank. The
// ladder is named as in its texts: "ring".
std::shared_ptr<Node> formatReport(const FightReport &report, const std::string &ladder);
