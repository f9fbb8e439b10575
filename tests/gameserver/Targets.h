#pragma once

class Player;

// What the campaign and the team dungeons know of a barrier.
bool hasPassed(Player &player, int barrier);
bool hasPassedWithTeam(Player &player, int barrier);

int targetsWaiting(Player &player); // with their rewards
