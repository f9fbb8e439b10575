#pragma once
#include "gameserver/Activities.h"

// Shared functions of the event games.
size_t drawStep(const std::vector<ActivityStep> &steps); // index of a random step; `level` is each step's weight

// Each of these sends whether its game is open and whether the player can play it now.
void tellRoulettes(Player &player);
void tellHalberd(Player &player);
void tellWishingPool(Player &player);

void tellFingerGuess(Player &player, DATA_ACT_INFO &record); // fills in how many games are left today

int extraGold(Player &player, int bought); // bonus on bought gold, by the multiplier that the player won
