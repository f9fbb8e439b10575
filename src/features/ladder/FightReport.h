#pragma once
#include <memory>
#include <string>

class Node;

// A fight on a ladder, from the player's list of reports. All ladders send the same fields.
struct FightReport {
	std::string opponent;
	bool mine = false, won = false; // whether the player was the challenger, and has won
	int oldRank = 0, newRank = 0;

	template <class Told>
	FightReport(const Told &told)
		: opponent(told.defender_name), mine(told.fight_flag == 1), won(told.fight_result == 1), oldRank(told.old_rank),
		  newRank(told.new_rank)
	{
	}
};

// One line of text that begins at the node's left end: who challenged whom, who won, and the effect on the player's
// rank. `ladder` is the prefix of the ladder's text keys, as in "ring".
std::shared_ptr<Node> formatReport(const FightReport &report, const std::string &ladder);
