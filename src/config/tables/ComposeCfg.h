#pragma once
#include "config/Table.h"

struct ComposeRow {
	int target_id = 0; // id of the goods that are made
	int material_id = 0;
	int required_num = 0; // amount of material for one item
	int currency_type = 0, currency_num = 0; // CurrencyType
};

// Rules for making goods, by material. Each material has at most one rule.
class ComposeCfg : public Table<ComposeRow> {
public:
	void load() override;
};
