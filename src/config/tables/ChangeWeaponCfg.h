#pragma once
#include "config/Table.h"

// A weapon picked up in battle.
struct ChangeWeaponRow {
	int id = 0;
	int skillId = 0; // replaces the normal attack
	int durability = 0; // number of uses
	int dropItemResOverride = 0; // if above 0, the figure of the weapon on the ground
	double dropItemDurationOverride = 0; // if 0 or more, the seconds that the weapon stays on the ground
};

class ChangeWeaponCfg : public Table<ChangeWeaponRow> {
public:
	void load() override;
};
