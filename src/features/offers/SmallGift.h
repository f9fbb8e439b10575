#pragma once
#include "features/activity/ActivityRecords.h"

struct ScreenArg;

// Shared by the gift for one yuan and the gift for ten yuan.
Activity getSmallGiftEvent(const ScreenArg &screenArg,
						   int activityKind); // the event given to the screen, else the one offered in town
std::string formatPeriod(const DATA_TIME_ITEM &from, const DATA_TIME_ITEM &to);
