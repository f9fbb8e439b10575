#pragma once
#include "config/Notations.h"

// Where equipment comes from: what the rewards of a barrier hold for everybody, whatever their career.
bool givesGoods(const std::vector<RewardEntry> &rewards, int goodsId);
bool givesEquipOfPart(const std::vector<RewardEntry> &rewards, int part); // EquipSubtype
