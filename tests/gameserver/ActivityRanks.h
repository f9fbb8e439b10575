#pragma once
#include "net/messages/pt_13.h"

class GameServer;
class Player;
struct ActivityInstanceRow;

struct ActivityRanking {
	std::vector<DATA_ACT_RANK> ranks; // the best first
	int ownRank = 0; // 0 if the player isn't ranked
};

// Ranks the bots and all players by their points in an opening of the event.
ActivityRanking makeActivityRanking(Player &player, const ActivityInstanceRow &row, int suiteId);

// The rewards by rank, as the player would get them. Empty if the event's ranking has none.
std::vector<DATA_RANK_REWARDS_CONF> listRankRewards(const Player &player, const ActivityInstanceRow &row);

// Mails the rewards of a ranking that has ended to all its players at once, because their points are forgotten when the
// event opens again. Does nothing if they already got them.
void mailRankRewards(GameServer &server, const ActivityInstanceRow &row, int suiteId);
void mailRewardsOfEndedRankings(Player &player); // of all rankings in which this player has taken part
