#pragma once
#include "core/Event.h"

struct DiceThrow;

inline constexpr EventName<const DiceThrow *> ON_SHADE_DICE_RESULT{"ON_SHADE_DICE_RESULT"}; // null when it was refused
inline constexpr EventName<> ON_DAILY_TASK_INFO_CHANGE{"ON_DAILY_TASK_INFO_CHANGE"}; // how many dice there are
inline constexpr EventName<int> ON_BUY_DICE_SUCCESS{
	"ON_BUY_DICE_SUCCESS"}; // for a throw that waits: 1 a die, 2 a lucky one
