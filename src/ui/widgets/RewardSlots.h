#pragma once
#include "ui/RewardText.h"

class Node;

// A row of four reward icons that begins at the position of `place`. Unused slots show an empty frame.
void showRewardSlots(Node &place, const RewardItems &items);
