#pragma once
#include "core/Enums.h"
#include <algorithm>

// The phases of the tournament: the selection, six knockout rounds, the end; then the same again across all servers. 0
// while there is no tournament.
namespace MARS_PHASE {
inline constexpr int CS = CS_SELECTION - SELECTION;

constexpr bool isCrossServer(int phase)
{
	return phase > END;
}

// The screen's tab for a phase, from 1 to 7 in either tournament. The last tab stays after the end.
constexpr int tabOf(int phase)
{
	return std::min<int>(isCrossServer(phase) ? phase - CS : phase, FINAL);
}
}
