#pragma once
#include "engine/Geometry.h"
#include "ui/RewardText.h"

class Node;

// How showPrizes displays prizes: as large icons in rows, with names below. The best prizes glow. The first icon is at
// the position of the parent node. If `centred`, the middle of the only row is there instead.
struct PrizeLook {
	int columns = 4;
	Size pitch{146, 134};
	float size = 92;
	bool centred = false;
	enum Name { none, onPaper, onInk, onRibbon } name = onPaper;
	// Returns the quality whose glow a prize gets, or 0 for no glow. If left out, glowQuality is used.
	int (*getGlowQuality)(const RewardItem &prize, int position) = nullptr; // positions are numbered from 1
};
void showPrizes(Node &parent, const RewardItems &prizes, const PrizeLook &look = {});

// Lets a reward glow whose icon showGoodTips has created. `rewardNode` is one of the nodes that showGoodTips returns.
void addRewardGlow(Node &rewardNode, int quality);

// Returns the quality of purple and golden goods, and 0 for other prizes.
int glowQuality(const RewardItem &prize, int position = 1);
