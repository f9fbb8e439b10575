#pragma once
#include "engine/Geometry.h"
#include "ui/RewardText.h"

class Node;

// Prizes to look at: larger than in a row, each with its name below, the best ones shining. The first one's middle lies
// on the place, the others follow to the right and then below; or a single row lies round it.
struct PrizeLook {
	int columns = 4;
	Size pitch{146, 134};
	float size = 92;
	bool centred = false;
	enum Name { none, onPaper, onInk, onRibbon } name = onPaper;
	int (*shine)(const RewardItem &prize, int place) = nullptr; // a quality; 0 for none. The usual rule when left out
};
void showPrizes(Node &place, const RewardItems &prizes, const PrizeLook &look = {});

int shineOf(const RewardItem &prize, int place = 1); // that of purple and golden goods
