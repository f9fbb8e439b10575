#pragma once
#include "config/Table.h"

struct ComposeRow {
	int target_id = 0; // the goods made
	int material_id = 0;
	int required_num = 0; // of the material, for one
	int currency_type = 0, currency_num = 0; // CurrencyType
};

// By the material: one has at most one rule.
class ComposeCfg : public Table<ComposeRow> {
public:
	void load() override;
};
