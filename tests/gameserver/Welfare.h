#pragma once

class Player;

int countLoginDays(Player &player);
void sendBadgeCounts(Player &player); // sends the numbers for the badges in town
