#pragma once
#include "config/Table.h"

// A weapon that a hero can pick up in battle.
struct ChangeWeaponRow {
	int id = 0;
	int skillId = 0; // skill that replaces the hero's normal attack
	int durability = 0; // number of attacks before the weapon breaks
	int dropItemResOverride = 0; // resource for the weapon on the ground; the default is used if this isn't above 0
	double dropItemDurationOverride = 0; // seconds that the weapon stays on the ground; the default is used if below 0
};

class ChangeWeaponCfg : public Table<ChangeWeaponRow> {
public:
	void load() override;
};
