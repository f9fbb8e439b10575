#pragma once
#include <cstdint>

class Node;

// Shows a demon in a frame: the background of its colour in "nodeBG" and its portrait in "nodeImage", both as wide as
// "sprWindow". A defeated demon has a stamp in "nodeSlain". `baseId` is its row in DemonCfg.
void showDemonPicture(const Node &frame, int baseId, bool isSlain);
int lifePercent(int64_t hp, int64_t hpLim);
