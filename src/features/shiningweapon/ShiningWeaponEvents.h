#pragma once
#include "core/Event.h"

inline constexpr EventName<> SHINING_WEAPON_UPSTAR_SUCCESS{"SHINING_WEAPON_UPSTAR_SUCCESS"};
// An attempt has failed. It is paid for, and the glow may have lost stars.
inline constexpr EventName<> SHINING_WEAPON_UPSTAR_FAIL{"SHINING_WEAPON_UPSTAR_FAIL"};
// The glow has reached a new level, or the player wears the glow of another level.
inline constexpr EventName<> SHINING_WEAPON_LEVEL_INFO_UPDATE{"SHINING_WEAPON_LEVEL_INFO_UPDATE"};
