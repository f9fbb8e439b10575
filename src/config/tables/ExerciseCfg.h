#pragma once
#include "config/Table.h"

// The experience from offline training at a hero level.
struct ExerciseRow {
	int level = 0;
	int exp = 0; // experience per second
};

class ExerciseCfg : public Table<ExerciseRow> {
public:
	void load() override;
};
