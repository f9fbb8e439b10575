#pragma once

class Player;

// One barrier in ten hides a demon; whoever comes through has found it.
void searchForDemon(Player &player);
void findDemon(Player &player, int color);
