#pragma once
#include "ui/RewardText.h"

class Node;

// What a won fight brought, as DungeonResultUI tells it beside the stars. What the player picked up is added there.
struct Victory {
	RewardItems rewards; // experience and coins are added up in two places, all else lies in the row below
	bool countsFound = true; // the player's finds, in these sums too
	std::string left, right; // what stands in these places instead
	bool ofTeam = false; // it's the harm that he did, and his place among the others
	std::shared_ptr<Node> coinBadge, rowBadge; // what a privilege of his has added, below the coins and below the row
};
