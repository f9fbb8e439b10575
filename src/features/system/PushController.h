#pragma once
#include <string>
#include <vector>

// Reminders that the device shows while the game is closed. The player switches them on and off one by one; the device
// reads the schedule from a file.
class PushController {
public:
	struct Item {
		bool selected = false; // the settings change it in place
		std::string key, name;
		std::string display_time, push_time;
	};
	std::vector<Item> display_items;

	void init();
	void save_conf(); // the choices, and the schedule
	std::string calcPhyStrengthRecoverTimeString() const; // when the stamina will be full, with half an hour's grace
};
