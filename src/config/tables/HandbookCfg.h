#pragma once
#include "config/Table.h"

// A way to gain combat power, shown in the handbook.
struct HandbookPowerRow {
	int id = 0;
	std::string function_name;
	int function_id = 0; // a FunctionIDS
	std::string desc;
	double factor = 0; // the displayed progress is multiplied by this factor
	std::string params; // parameters that are passed to the function
};

// A way to gain hero levels, shown in the handbook.
struct HandbookLevelRow {
	int id = 0;
	std::string function_name, function_icon;
	int function_id = 0;
	std::string desc, params;
};

// A way to get resources, shown in the handbook.
struct HandbookResRow {
	int id = 0;
	std::string res_name;
	int res_type = 0; // a goods id or a RewardType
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
