#pragma once
#include "features/activity/ActivityRecords.h"

struct ScreenArg;

// Shared by the gift for one yuan and the gift for ten yuan.
Activity smallGiftOf(const ScreenArg &arg, int kind); // the event given to the screen, else the one offered in town
std::string spanOf(const DATA_TIME_ITEM &from, const DATA_TIME_ITEM &to);
