#pragma once

class Player;

// Whether the player has passed a barrier of the campaign, or one of the team dungeons.
bool hasPassedBarrier(Player &player, int barrier);
bool hasPassedTeamDungeon(Player &player, int barrier);

int countClaimableTargets(Player &player);
