#pragma once
#include "config/Table.h"

// A way to get a resource that the player lacks.
struct LackOfResRow {
	int id = 0;
	std::string resName;
	int resType = 0; // a LackOfResType, a GoodType or a goods id
	std::string functionName;
	// A FunctionIDS, or 1 for the dungeon map, 9998 for the bank of the barracks, 9999 for the store.
	int functionID = 0;
	std::string functionIcon; // the X in the name of the button's picture, mainUI_X_Normal.png
	bool recommend = false;
	int priority = 0;
	std::optional<int> params; // argument for the screen that opens, such as the id of an activity
};

struct LackOfResGroup {
	std::string name;
	int type = 0;
	std::vector<const LackOfResRow *> sources; // recommended ways come first
};

class AlertCfg : public Table<LackOfResRow> {
public:
	void load() override;
	const LackOfResGroup *getLackOfResCfg(int resType) const { return findRow(groups, resType); }

private:
	std::map<int, LackOfResGroup> groups;
};
