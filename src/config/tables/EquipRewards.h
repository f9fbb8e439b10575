#pragma once
#include "config/Notations.h"

// Whether the rewards of a barrier contain such goods for players of every career.
bool givesGoods(const std::vector<RewardEntry> &rewards, int goodsId);
bool givesEquipOfPart(const std::vector<RewardEntry> &rewards, int part); // EquipSubtype
