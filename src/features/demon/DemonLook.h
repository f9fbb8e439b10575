#pragma once
#include <cstdint>

class Node;

// The demon of a row of its table as he looks out of a frame: his colour behind him in "nodeBG", his half in
// "nodeImage", both as wide as "sprWindow". Who is slain is stamped in "nodeSlain".
void showDemonPicture(const Node &frame, int baseId, bool slain);
int lifeLeft(int64_t hp, int64_t hpLim); // in hundredths
