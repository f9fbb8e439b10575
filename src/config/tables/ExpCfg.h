#pragma once
#include "config/Table.h"

struct ExpRow {
	int lv = 0;
	int exp = 0; // experience needed to complete this level
};

class ExpCfg : public Table<ExpRow> {
public:
	void load() override;
};
