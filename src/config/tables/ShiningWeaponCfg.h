#pragma once
#include "config/Table.h"

// A star of the weapon glow. Each level of the glow has several stars, and the id is level * 10 + star. `success_rate`
// and `consume` describe the attempt to reach this star.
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
