#pragma once
#include "ui/RewardText.h"
#include <map>

class ListItem;
class Node;
struct RankRewardRow;

// The rewards for a range of places in a ranking, shown in a row with the layout "ui/mail/towerRewardListItem".
struct RankTier {
	int medal = 0; // 1 to 3 for the medal of a single place; if it is 0, `rankText` is shown instead
	std::string rankText;
	bool isOwn = false; // whether the player's place is in this range
	RewardItems rewards;
};
// Sets `rankText` only for a range of several places.
RankTier createRankTier(int firstRank, int lastRank, RewardItems rewards = {});
void showRankTier(ListItem &cell, const RankTier &tier);

// All tiers of a table, one below the other.
void listRankTiers(Node &place, const std::map<int, RankRewardRow> &tiers, int ownRank);
