#pragma once

// The player's friends. Nothing is known of them yet.
class FriendController {
public:
	int getMaxAddPS() const { return 0; } // stamina that friends' gifts still bring today
};
