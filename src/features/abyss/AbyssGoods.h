#pragma once
#include "config/Notations.h"
#include <string>

class Node;
struct AbyssBarrierRow;

// What several screens of the abyss show of a barrier.
void showAbyssGoods(Node &place, const std::vector<RewardEntry> &goods); // six in sight; the better ones shine
std::string abyssMark(const AbyssBarrierRow &barrier); // how hard it is, as a picture
