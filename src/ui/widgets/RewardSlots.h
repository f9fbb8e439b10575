#pragma once
#include "ui/RewardText.h"

class Node;

// Four places in a row, from the place to the right, whatever there is to gain: those left over are empty frames.
void showRewardSlots(Node &place, const RewardItems &items);
