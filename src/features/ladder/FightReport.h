#pragma once
#include <memory>
#include <string>

class Node;

// A fight on a ladder, from the player's list of reports. All ladders send the same fields.
struct FightReport {
	std::string opponent;
	bool isChallenger = false, isWon = false; // both tell about the player, not the opponent
	int oldRank = 0, newRank = 0;

	template <class Record>
	FightReport(const Record &record)
		: opponent(record.defender_name), isChallenger(record.fight_flag == 1), isWon(record.fight_result == 1),
		  oldRank(record.old_rank), newRank(record.new_rank)
	{
	}
};

// One line of text that begins at the node's left end: who challenged whom, who won, and the effect on the player's
// rank. `textPrefix` is the prefix of the ladder's text keys, as in "ring".
std::shared_ptr<Node> createReportLine(const FightReport &report, const std::string &textPrefix);
