#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_13.h"

// The records of the server's events. Screens send their requests directly. ActivityController, OffersController and
// RevelsController keep the latest replies:
//
//	the<GameSocket>().send(MakeWish{.type = 1});
//	the<RevelsController>().getWishingPool().tools_num

// An entry in the activity centre.
struct Activity : DATA_ACT_INFO {
	TimeLeft waitingTime; // time until the event can be played again
};
using ActivityTier = DATA_LEVEL_REWARD_INFO;
