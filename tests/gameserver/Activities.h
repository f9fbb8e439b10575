#pragma once
#include "gameserver/ActivityCalendar.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"

// Counts something that the player did for an event. Not needed for events about power, hero level, guild level and
// login days, which read the current value. `type` is 1 for draws with coins and 2 for draws with gold; for jade it is
// the level of the jade.
void countActivityProgress(Player &player, int kind, int count = 1, int type = 0);
// For events that only count the player's best result.
void recordBestActivityResult(Player &player, int kind, int result);

// Cooldown of an event. The player can pay gold to end it.
void startActivityCooldown(Player &player, int kind, double seconds);
double remainingActivityCooldown(Player &player, int kind);

std::optional<DATA_ACT_INFO> makeActivityInfo(Player &player, int kind); // empty if the event isn't open
int countClaimableActivities(Player &player);
