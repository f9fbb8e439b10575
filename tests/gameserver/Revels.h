#pragma once
#include "gameserver/Activities.h"

// Functions that several event games share.

// Returns the index of a random step. A step's `level` is its weight: the higher it is, the more likely is the step.
size_t drawStepIndex(const std::vector<ActivityStep> &steps);

// Each of these sends whether its game is open and whether the player can play it now.
void sendRouletteAvailability(Player &player);
void sendHalberdAvailability(Player &player);
void sendWishingPoolAvailability(Player &player);

void addFingerGuessState(Player &player, DATA_ACT_INFO &info); // fills in how many games are left today

int bonusGold(Player &player, int boughtGold); // bonus on bought gold, by the multiplier that the player won
