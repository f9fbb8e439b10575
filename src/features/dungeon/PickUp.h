#pragma once
#include "core/Enums.h"
#include "ui/RewardText.h"

// A reward that lies on the battlefield.
struct PickUp : RewardItem {
	int param = 0; // uses left of a weapon that somebody threw away; 0 for all
};

// Money and goods; all else works at once on who picks it up.
inline bool isKept(int type)
{
	return type < RewardType::eChangeWeapon;
}
