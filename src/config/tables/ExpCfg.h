#pragma once
#include "config/Table.h"

struct ExpRow {
	int lv = 0;
	int exp = 0; // fills the bar of that level
};

class ExpCfg : public Table<ExpRow> {
public:
	void load() override;
};
