#pragma once
#include "core/Event.h"

inline constexpr EventName<> SHINING_WEAPON_UPSTAR_SUCCESS{"SHINING_WEAPON_UPSTAR_SUCCESS"};
inline constexpr EventName<> SHINING_WEAPON_UPSTAR_FAIL{"SHINING_WEAPON_UPSTAR_FAIL"}; // paid; stars may be lost
// A level was crossed, or another light is worn.
inline constexpr EventName<> SHINING_WEAPON_LEVEL_INFO_UPDATE{"SHINING_WEAPON_LEVEL_INFO_UPDATE"};
