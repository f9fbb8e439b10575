#pragma once
#include "gameserver/GameServer.h"

struct DATA_SKILL_INFO;
const std::vector<DATA_SKILL_INFO> &skillsOf(Player &player); // with their slots
void tellNewSkills(Player &player, int from); // sends the skills that can be learnt since level `from`
