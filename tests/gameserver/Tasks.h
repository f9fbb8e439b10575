#pragma once
#include "gameserver/Player.h"

// Counts progress for the accepted tasks, for example when a barrier was passed or equipment upgraded.
void countTaskProgress(Player &player, const std::string &kind, int targetId = 0, int times = 1);
void countDailyTaskProgress(Player &player, int functionId, int times = 1);
void sendNewTasks(Player &player, int oldLevel); // sends all tasks if some became available after level `oldLevel`
