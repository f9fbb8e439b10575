#pragma once
#include "core/Event.h"

enum class DieKind;
struct DiceThrow;

// The result of a throw; null if the server has refused the throw.
inline constexpr EventName<const DiceThrow *> ON_SHADE_DICE_RESULT{"ON_SHADE_DICE_RESULT"};
inline constexpr EventName<> ON_DAILY_TASK_INFO_CHANGE{"ON_DAILY_TASK_INFO_CHANGE"}; // the number of dice has changed
// The player has bought a die for an immediate throw.
inline constexpr EventName<DieKind> ON_BUY_DICE_SUCCESS{"ON_BUY_DICE_SUCCESS"};
