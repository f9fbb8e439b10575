#pragma once

class Player;
struct DATA_ACT_INFO;

void addRiverLampState(Player &player,
					   DATA_ACT_INFO &record); // fills in the player's floating lamp and all kinds of lamps
