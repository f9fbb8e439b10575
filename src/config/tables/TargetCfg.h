#pragma once
#include "config/Table.h"

// One phase of a growth target, a goal that brings rewards.
struct TargetRow {
	int id = 0;
	std::string target_type; // kind of target, as a name
	int phase = 0; // number of the phase, from 1
	std::string title, content, tips;
	// What the player has to reach: the id of a barrier to win, a level or a number. If items or formations are
	// counted, a second value is the quality or level that each of them needs.
	std::vector<int> condition;
	std::vector<RewardEntry> rewards;
	int function_id = 0; // function that the target's button opens

	int typeNumber() const; // returns the kind of target as a number, as messages contain it; 0 if unknown
};

class TargetCfg : public Table<TargetRow> {
public:
	void load() override;
	const std::map<int, TargetRow> &getTargets() const { return rows; }
};
