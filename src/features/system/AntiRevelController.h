#pragma once
#include <optional>

// The server limits how long minors play. The client passes on what the store knows about the player's age, and shows
// the server's warnings.
class AntiRevelController {
public:
	void start();
	void update_idcard_state(); // when the role has arrived

	std::optional<int> sdk_anti_addiction_state; // as the server counts it; nothing until the store has answered
};
