#pragma once
#include "config/Table.h"

// A notification that the device shows at certain times of the day.
struct PushRow {
	int id = 0;
	std::string key; // identifies the notification when the player's choice is saved
	std::string name;
	std::string ticker_text, content_title, content_text;
	// The times shown to the player, and the times at which the notifications appear. Both are separated by blanks.
	std::string display_schedule, push_schedule;
};

class PushCfg : public Table<PushRow> {
public:
	void load() override;
	const std::map<int, PushRow> &get_all_items() const { return all(); }
};
