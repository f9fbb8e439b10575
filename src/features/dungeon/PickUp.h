#pragma once
#include "core/Enums.h"
#include "ui/RewardText.h"

// A reward that lies on the battlefield.
struct PickUp : RewardItem {
	int param = 0; // remaining uses of a weapon that a fighter has dropped; 0 for a new weapon
};

// True for currencies and goods, which the player keeps. All other types take effect on the hero at once.
inline bool isPermanentReward(int rewardType)
{
	return rewardType < RewardType::eChangeWeapon;
}
