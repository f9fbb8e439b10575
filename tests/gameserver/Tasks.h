#pragma once
#include "gameserver/Player.h"

// A barrier was passed, or an equipment raised: tasks that want it move on.
void taskDone(Player &player, const std::string &kind, int what = 0, int times = 1);
void everydayTaskDone(Player &player, int function, int times = 1); // something of the function was done
void tellNewTasks(Player &player, int from); // which can be accepted since he had this level
