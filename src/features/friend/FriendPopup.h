#pragma once
#include "features/friend/PlayerCard.h"

// What can be done with a friend, or with somebody who could be one: look at him, befriend or leave him, spar. It
// stands in the middle of the screen until the next touch, wherever that is.
class FriendPopup {
public:
	static void show(const PlayerCard &player);
};
