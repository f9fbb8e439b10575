#pragma once
#include "config/Notations.h"
#include <string>

class Node;
struct AbyssBarrierRow;

// The rewards of a barrier: six fit at a time, and purple and golden goods glow.
void showAbyssGoods(Node &place, const std::vector<RewardEntry> &goods);
std::string abyssMark(const AbyssBarrierRow &barrier); // the picture that shows the difficulty
