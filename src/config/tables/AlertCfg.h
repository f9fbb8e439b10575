#pragma once
#include "config/Table.h"

// One place to find what the player lacks.
struct LackOfResRow {
	int id = 0;
	std::string resName;
	int resType = 0; // LackOfResType, GoodType or a goods id
	std::string functionName;
	int functionID = 0; // FunctionIDS, or 1, 9998, 9999
	std::string functionIcon; // in the names of the main screen's buttons
	bool recommend = false;
	int priority = 0;
	std::optional<int> params; // handed to the function
};

struct LackOfResGroup {
	std::string name;
	int type = 0;
	std::vector<const LackOfResRow *> sources; // the recommended ones first
};

class AlertCfg : public Table<LackOfResRow> {
public:
	void load() override;
	const LackOfResGroup *getLackOfResCfg(int resType) const { return findRow(groups, resType); }

private:
	std::map<int, LackOfResGroup> groups;
};
