#pragma once
#include "config/Table.h"

// Names and levels for texts about locked functions. The server decides whether a function is open.
struct OpenFunctionRow {
	int id = 0; // FunctionIDS
	std::string name;
	int open_lv = 0; // role level that opens the function; 0 if the level doesn't matter
};

class OpenFunctionCfg : public Table<OpenFunctionRow> {
public:
	void load() override;
};
