#pragma once
#include "ui/RewardText.h"

class Node;

// The rewards of a won fight, which DungeonResultUI shows beside the stars. That screen adds the items that the player
// picked up.
struct Victory {
	RewardItems rewards; // experience and coins are shown as two sums, everything else in the row below
	bool addsPickedUpItems = true; // adds the coins and experience that the player picked up to these sums
	std::string leftText, rightText; // texts to show instead of the two sums
	bool isTeamResult = false; // the two texts are the player's damage and his rank in the team
	std::shared_ptr<Node> coinBadge, rowBadge; // badges for the bonus of a privilege, below the coins and below the row
};
