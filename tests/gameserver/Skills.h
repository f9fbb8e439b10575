#pragma once
#include "gameserver/GameServer.h"

void tellNewSkills(Player &player, int from); // which can be learnt since he had this level
