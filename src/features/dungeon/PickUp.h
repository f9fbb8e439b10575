#pragma once
#include "ui/RewardText.h"

// A reward that lies on the battlefield.
struct PickUp : RewardItem {
	int param = 0; // uses left of a weapon that somebody threw away; 0 for all
};
