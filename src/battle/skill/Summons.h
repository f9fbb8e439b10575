#pragma once
#include "battle/skill/Targets.h"

// Skills that call somebody into the fight: a general for a while, or a monster.
void summonGeneral(const DueSkillEffect &due);
void summonMonster(const DueSkillEffect &due);
