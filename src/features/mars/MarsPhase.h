#pragma once
#include "core/Enums.h"
#include <algorithm>

// How far the tournament is: the selection, six rounds of the best, the end; and the same once more with all servers. 0
// when there is none.
namespace MARS_PHASE {
inline constexpr int CS = CS_SELECTION - SELECTION;

constexpr bool isCrossServer(int phase)
{
	return phase > END;
}

// The phases of either tournament from 1 to 7, as the screen's tabs have them. The last one stays after the end.
constexpr int tabOf(int phase)
{
	return std::min<int>(isCrossServer(phase) ? phase - CS : phase, FINAL);
}
}
