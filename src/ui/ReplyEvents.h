#pragma once
#include "core/Event.h"

inline constexpr EventName<int> ON_REFUSED{"ON_REFUSED"}; // the server has, in this reply
