#pragma once
#include "config/Table.h"

// What the texts say of a function's opening. Whether it is open, the server tells.
struct OpenFunctionRow {
	int id = 0; // FunctionIDS
	std::string name;
	int open_lv = 0; // role level, 0 when it does not open by level
};

class OpenFunctionCfg : public Table<OpenFunctionRow> {
public:
	void load() override;
};
