#pragma once
#include "config/Table.h"

// A reminder that the device shows at times of the day.
struct PushRow {
	int id = 0;
	std::string key; // names the player's choice
	std::string name;
	std::string ticker_text, content_title, content_text;
	std::string display_schedule, push_schedule; // times to choose from, and when each shows; separated by blanks
};

class PushCfg : public Table<PushRow> {
public:
	void load() override;
	const std::map<int, PushRow> &get_all_items() const { return all(); }
};
