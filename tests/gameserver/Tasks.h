#pragma once
#include "gameserver/Player.h"

// Counts progress for the accepted tasks, for example when a barrier was passed or equipment upgraded.
void taskDone(Player &player, const std::string &kind, int what = 0, int times = 1);
// Counts progress for the daily tasks of this function.
void everydayTaskDone(Player &player, int function, int times = 1);
void tellNewTasks(Player &player, int from); // sends all tasks if some became available after level `from`
