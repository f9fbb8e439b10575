#pragma once
#include "config/Notations.h"
#include <string>

class Node;
struct AbyssBarrierRow;

// Shows the rewards of a barrier in a scrolling row. Purple and golden goods glow.
void showAbyssGoods(Node &place, const std::vector<RewardEntry> &goods);
std::string abyssMark(const AbyssBarrierRow &barrier);
