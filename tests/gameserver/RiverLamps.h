#pragma once

class Player;
struct DATA_ACT_INFO;

// Fills in the player's floating lamp and all kinds of lamps.
void addRiverLampState(Player &player, DATA_ACT_INFO &info);
