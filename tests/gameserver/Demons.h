#pragma once
#include "net/messages/pt_13.h"

class Player;

// One barrier in ten hides a demon; whoever comes through has found it.
void searchForDemon(Player &player);
void findDemon(Player &player, int color);

DATA_RANK_DATA huntersToday(Player &player); // by what they did to demons
