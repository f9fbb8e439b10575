#pragma once
#include "config/Table.h"

// What offline training teaches at a role level.
struct ExerciseRow {
	int level = 0;
	int exp = 0; // a second
};

class ExerciseCfg : public Table<ExerciseRow> {
public:
	void load() override;
};
