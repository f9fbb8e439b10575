#pragma once
#include "config/Table.h"

struct ComposeRow {
	int target_id = 0; // id of the goods that are produced
	int material_id = 0;
	int required_num = 0; // amount of material needed to produce one item
	int currency_type = 0, currency_num = 0; // the price and its CurrencyType
};

// The recipes for composing goods, by material. Each material is used in one recipe at most.
class ComposeCfg : public Table<ComposeRow> {
public:
	void load() override;
};
