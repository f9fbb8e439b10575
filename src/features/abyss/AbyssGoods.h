#pragma once
#include "config/Notations.h"
#include <string>

class Node;
struct AbyssBarrierRow;

// Shows the rewards of a barrier in a scrolling row. Purple and golden goods glow.
void showAbyssRewards(Node &parent, const std::vector<RewardEntry> &rewards);
std::string abyssDifficultyFrame(const AbyssBarrierRow &barrier);
