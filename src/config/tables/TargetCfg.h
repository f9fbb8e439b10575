#pragma once
#include "config/Table.h"

// A stage of a growth target.
struct TargetRow {
	int id = 0;
	std::string target_type; // name of the kind
	int phase = 0; // the stage, from 1 on
	std::string title, content, tips;
	std::vector<int> condition; // what the server demands: a number, or a number of items and their quality
	std::vector<RewardEntry> rewards;
	int function_id = 0; // the function that the button opens

	int type() const; // number of the kind in messages; 0 if unknown
};

class TargetCfg : public Table<TargetRow> {
public:
	void load() override;
	const std::map<int, TargetRow> &getTargets() const { return rows; }
};
