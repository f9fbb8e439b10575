#pragma once
#include "battle/skill/Targets.h"

// Carries out an effect of a skill. Each kind of effect has a function and a row in the table of SkillEffects.cpp.
void takeSkillTimePointEffect(const DueSkillEffect &due);
