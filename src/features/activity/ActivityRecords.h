#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_13.h"

// Readable names for the messages of the server's events. Requests are sent directly, and the ActivityController keeps
// the latest replies:
//
//	the<GameSocket>().send(MakeWish{.type = 1});
//	the<ActivityController>().latestReply<WishingPool>().tools_num

// Messages for the list of the activity centre. It contains events with a template (Activity), two draws for new
// players, and permanent offers.

struct Activity : DATA_ACT_INFO {
	TimeLeft waitingTime; // time until the event can be played again
};
using ActivityTier = DATA_LEVEL_REWARD_INFO;

// Messages of the pages in the activity centre.

// Events with a screen of their own. The server sends the ...Open messages without being asked.
