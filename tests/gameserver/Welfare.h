#pragma once

class Player;

int visitsOf(Player &player); // on how many days he has come
void tellCounts(Player &player); // of all that waits for him, for the badges in town
