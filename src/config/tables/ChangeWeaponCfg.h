#pragma once
#include "config/Table.h"

// A weapon picked up in battle.
struct ChangeWeaponRow {
	int id = 0;
	int skillId = 0; // replaces the normal attack
	int durability = 0; // so many uses
	int dropItemResOverride = 0; // its figure on the ground, when above 0
	double dropItemDurationOverride = 0; // its seconds on the ground, when 0 or more
};

class ChangeWeaponCfg : public Table<ChangeWeaponRow> {
public:
	void load() override;
};
