#pragma once

// The war of the camps. Nothing is known of the player's camp yet.
class CampWarController {
public:
	bool is_function_open() const { return false; }
};
