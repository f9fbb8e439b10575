#pragma once
#include "core/Enums.h"
#include "ui/RewardText.h"

// A reward that lies on the battlefield.
struct PickUp : RewardItem {
	int param = 0; // uses left of a dropped weapon; 0 for all
};

// True for currencies and goods. Everything else takes effect at once on the hero who picks it up.
inline bool isKept(int type)
{
	return type < RewardType::eChangeWeapon;
}
