#pragma once
#include "core/Enums.h"
#include "ui/RewardText.h"

// A reward that lies on the battlefield.
struct PickUp : RewardItem {
	int param = 0; // remaining uses of a dropped weapon; 0 if unused
};

// True for currencies and goods, which the player keeps. All other types take effect on the hero at once.
inline bool isPermanentReward(int rewardType)
{
	return rewardType < RewardType::eChangeWeapon;
}
