#pragma once
#include "config/Table.h"

// The glow of a weapon. The id is level * 10 + star. Rate and cost are those of the attempt to reach this id.
struct ShiningWeaponRow {
	int id = 0;
	std::vector<AttrValue> attr_add;
	int success_rate = 0; // in 1/10000
	std::vector<GoodsNum> consume;
};

class ShiningWeaponCfg : public Table<ShiningWeaponRow> {
public:
	void load() override;
};
