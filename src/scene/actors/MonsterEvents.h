#pragma once
#include "core/Event.h"

class Monster;

inline constexpr EventName<Monster &> MON_FINISH_JUMP_IN{"MON_FINISH_JUMP_IN"};
// A monster or a general has died, and its death animation is over.
inline constexpr EventName<Monster &> ON_MONSTER_REAL_DEATH{"ON_MONSTER_REAL_DEATH"};
inline constexpr EventName<> INBATTLENPC_BE_RESCUED{"INBATTLENPC_BE_RESCUED"};
