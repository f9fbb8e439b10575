#pragma once
#include "config/Table.h"

// The name of a game function and the level that opens it. Only used for texts: the server decides what is open.
struct OpenFunctionRow {
	int id = 0; // a FunctionIDS
	std::string name;
	int open_lv = 0; // hero level that opens the function; 0 if the level doesn't matter
};

class OpenFunctionCfg : public Table<OpenFunctionRow> {
public:
	void load() override;
};
