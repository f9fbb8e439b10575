#pragma once
#include "config/Notations.h"

// Whether the rewards contain these goods, or any equipment for this part of the body (an EquipSubtype). Only rewards
// for players of every career count.
bool containsGoods(const std::vector<RewardEntry> &rewards, int goodsId);
bool containsEquipForPart(const std::vector<RewardEntry> &rewards, int part);
