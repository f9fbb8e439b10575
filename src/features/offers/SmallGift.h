#pragma once
#include "features/activity/ActivityRecords.h"

struct ScreenArg;

// Functions for the screens of the gifts for one yuan and for ten yuan.

// Returns the event that was passed to the screen, or else the one that is offered in town.
Activity getPassedOrOfferedEvent(const ScreenArg &screenArg, int activityKind);

std::string formatPeriod(const DATA_TIME_ITEM &from, const DATA_TIME_ITEM &to);
