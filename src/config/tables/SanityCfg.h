#pragma once
#include "config/tables/CaseFighter.h"

struct SanityCase {
	int id = 0;
	int barrier_id = 0;
	CaseFighter hero;
};

// The barriers that the sanity runs play, and with whom. Only they load it.
class SanityCfg : public Table<SanityCase> {
public:
	void load() override;
	const std::map<int, SanityCase> &get_all_cases() const { return all(); }
};
