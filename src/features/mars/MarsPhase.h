#pragma once
#include "core/Enums.h"
#include <algorithm>

// The phases of the tournament: the selection, six knockout rounds and the end. Then a second tournament across all
// servers has the same phases again, with higher numbers. The phase is 0 while there is no tournament.
namespace MARS_PHASE {
inline constexpr int CS = CS_SELECTION - SELECTION;

constexpr bool isCrossServer(int phase)
{
	return phase > END;
}

// The tab for a phase on the tournament's screen, from 1 to 7 in both tournaments. After the end it is the last tab.
constexpr int getPhaseTab(int phase)
{
	return std::min<int>(isCrossServer(phase) ? phase - CS : phase, FINAL);
}
}
