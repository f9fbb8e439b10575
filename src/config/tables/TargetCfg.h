#pragma once
#include "config/Table.h"

// A stage of a growth target.
struct TargetRow {
	int id = 0;
	std::string target_type; // the kind's name
	int phase = 0; // the stage, from 1 on
	std::string title, content, tips;
	std::vector<int> condition; // what the server wants: a number, or how many of how good ones
	std::vector<RewardEntry> rewards;
	int function_id = 0; // where its button leads

	int type() const; // the kind's number in messages, 0 for an unknown one
};

class TargetCfg : public Table<TargetRow> {
public:
	void load() override;
	const std::map<int, TargetRow> &getTargets() const { return rows; }
};
