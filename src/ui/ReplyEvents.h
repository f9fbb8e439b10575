#pragma once
#include "core/Event.h"

inline constexpr EventName<int> ON_REFUSED{"ON_REFUSED"}; // a request was refused; the argument is the reply's command
