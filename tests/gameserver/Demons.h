#pragma once
#include "net/messages/pt_13.h"

class Player;

// Called when a player has passed a barrier. In one of ten cases the player finds a demon.
void findDemonByChance(Player &player);
void discoverDemon(Player &player, int color);

DATA_RANK_DATA makeDemonHunterRanking(Player &player); // ranked by their merit in fights with demons
