#pragma once
#include "core/Event.h"

struct SCMD13041;

inline constexpr EventName<> ON_ROLE_ATTR_UPDATED{"ON_ROLE_ATTR_UPDATED"};
inline constexpr EventName<> BUY_PS_SUCCESS{"BUY_PS_SUCCESS"};
// How stamina recovers and sells.
inline constexpr EventName<const SCMD13041 &> FINISH_PULL_PS_DATA{"FINISH_PULL_PS_DATA"};
