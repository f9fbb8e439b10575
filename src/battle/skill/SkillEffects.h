#pragma once
#include "battle/skill/Targets.h"

// Carries out an effect of a skill. What a kind of effect does is one function and one row of the table in the .cpp.
void takeSkillTimePointEffect(const SkillPoint &at);
