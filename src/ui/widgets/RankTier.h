#pragma once
#include "ui/RewardText.h"
#include <map>

class ListItem;
class Node;
struct RankRewardRow;

// What places of a ranking bring, as a row of the layout "ui/mail/towerRewardListItem".
struct RankTier {
	int medal = 0; // of the first three; the words tell of any others
	std::string words;
	bool own = false; // the player stands there
	RewardItems rewards;
};
RankTier tierOf(int from, int to, RewardItems rewards = {}); // a single place has its medal, or no name
void showRankTier(ListItem &cell, const RankTier &tier);

// All tiers of a table, one below the other.
void listRankTiers(Node &place, const std::map<int, RankRewardRow> &tiers, int ownRank);
