#pragma once
#include "gameserver/Activities.h"

// What the games of the fair have in common.
size_t drawStep(const std::vector<ActivityStep> &steps); // one by their weights, which stand in place of levels

// Which of them are open, and whether he can play.
void tellRoulettes(Player &player);
void tellHalberd(Player &player);
void tellWishingPool(Player &player);

void tellFingerGuess(Player &player, DATA_ACT_INFO &record); // how many games he has left today

int extraGold(Player &player, int bought); // by the multiplier that he turned
