#pragma once

class Player;

int visitsOf(Player &player); // number of days with a login
void tellCounts(Player &player); // sends the numbers for the badges in town
