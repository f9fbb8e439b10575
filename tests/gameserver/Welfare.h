#pragma once

class Player;

int visitsOf(Player &player);
void tellCounts(Player &player); // sends the numbers for the badges in town
