#pragma once
#include "config/tables/CaseFighter.h"

struct SanityCase {
	int id = 0;
	int barrier_id = 0;
	CaseFighter hero;
};

// The barriers and heroes of the sanity runs, which play battles automatically to find errors. Other runs don't load
// this table.
class SanityCfg : public Table<SanityCase> {
public:
	void load() override;
	const std::map<int, SanityCase> &get_all_cases() const { return all(); }
};
