#pragma once
#include "gameserver/Activities.h"

// Shared functions of the event games.
size_t drawStep(const std::vector<ActivityStep> &steps); // draws a step's index; `level` is the weight of each step

// Send whether each game is open and whether the player can play it now.
void tellRoulettes(Player &player);
void tellHalberd(Player &player);
void tellWishingPool(Player &player);

void tellFingerGuess(Player &player, DATA_ACT_INFO &record); // fills in how many games are left today

int extraGold(Player &player, int bought); // bonus on bought gold, by the multiplier that the player won
