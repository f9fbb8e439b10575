#pragma once
#include <string>
#include <vector>

// Reminders that the device shows while the game is closed. The player switches them on and off one by one; the device
// reads the schedule from a file.
class PushController {
public:
	struct Item {
		bool selected = false; // changed directly by the settings screen
		std::string key, name;
		std::string display_time, push_time;
	};
	std::vector<Item> display_items; // doesn't change after init(), since the settings screen points to the items

	void init();
	void save_conf(); // saves the player's choices and the device's schedule
	std::string calcPhyStrengthRecoverTimeString() const; // half an hour after the stamina will be full
};
