#pragma once
#include "ui/RewardText.h"

class ListItem;

// What places of a ranking bring, as a row of the layout "ui/mail/towerRewardListItem".
struct RankTier {
	int medal = 0; // of the first three; the words tell of any others
	std::string words;
	bool own = false; // the player stands there
	RewardItems rewards;
};
void showRankTier(ListItem &cell, const RankTier &tier);
