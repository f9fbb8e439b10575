#pragma once

class Player;

bool hasPassedBarrier(Player &player, int barrier); // for barriers of the campaign
bool hasPassedTeamDungeon(Player &player, int barrier);

int countClaimableTargets(Player &player);
