#pragma once

class Player;

// Whether the player has passed a barrier of the campaign, or one of the team dungeons.
bool hasPassed(Player &player, int barrier);
bool hasPassedWithTeam(Player &player, int barrier);

int targetsWaiting(Player &player); // number of targets whose rewards can be claimed
