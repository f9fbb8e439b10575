#pragma once
#include "engine/Geometry.h"
#include "ui/RewardText.h"

class Node;

// The look of showPrizes: icons larger than in a row of rewards, with names below, and the best ones glow. The first
// icon is centred on the place, and the others follow to the right and then below. If `centred`, a single row is
// centred there.
struct PrizeLook {
	int columns = 4;
	Size pitch{146, 134};
	float size = 92;
	bool centred = false;
	enum Name { none, onPaper, onInk, onRibbon } name = onPaper;
	// The quality whose glow a prize gets, 0 for none; shineOf if left out.
	int (*shine)(const RewardItem &prize, int place) = nullptr;
};
void showPrizes(Node &place, const RewardItems &prizes, const PrizeLook &look = {});

int shineOf(const RewardItem &prize, int place = 1); // the quality of purple and golden goods, otherwise 0
