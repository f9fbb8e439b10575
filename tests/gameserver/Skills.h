#pragma once
#include "gameserver/GameServer.h"

struct DATA_SKILL_INFO;
const std::vector<DATA_SKILL_INFO> &skillsOf(Player &player); // all skills of the career, even if not learnt yet
void sendNewSkills(Player &player, int oldLevel); // sends the skills that became available after level `oldLevel`
