#pragma once
#include <optional>

// The server limits how long minors may play. The client tells it what the store knows about the player's age, and
// shows the server's warnings.
class AntiRevelController {
public:
	void start();
	void update_idcard_state(); // sends `sdk_anti_addiction_state` to the server; called once the role is loaded

	// what the store knows about the player's age, as a number for the server; empty until the store has answered
	std::optional<int> sdk_anti_addiction_state;
};
