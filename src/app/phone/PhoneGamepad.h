#pragma once
#include <set>
#include <string>

// Passes the buttons of a gamepad that is connected to the phone to Input. On computers, the window does that.
class PhoneGamepad {
public:
	void poll(); // call this every frame

private:
	std::set<std::string> heldButtons;
};
