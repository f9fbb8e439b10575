#pragma once
#include "config/Table.h"

// A way to gain power.
struct HandbookPowerRow {
	int id = 0;
	std::string function_name;
	int function_id = 0; // FunctionIDS
	std::string desc;
	double factor = 0; // factor of the displayed progress
	std::string params; // parameters for the function
};

// A way to gain levels.
struct HandbookLevelRow {
	int id = 0;
	std::string function_name, function_icon;
	int function_id = 0;
	std::string desc, params;
};

// A way to get resources.
struct HandbookResRow {
	int id = 0;
	std::string res_name;
	int res_type = 0; // goods id, else RewardType
	std::string desc;
};

class HandbookCfg : public Table<HandbookPowerRow> {
public:
	void load() override;
	const std::map<int, HandbookPowerRow> &getPowerCfg() const { return all(); }
	const std::map<int, HandbookLevelRow> &getLevelCfg() const { return levelCfg; }
	const std::map<int, HandbookResRow> &getResCfg() const { return resCfg; }

private:
	std::map<int, HandbookLevelRow> levelCfg;
	std::map<int, HandbookResRow> resCfg;
};
