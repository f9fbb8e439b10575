#pragma once
#include "features/activity/ActivityRecords.h"

struct ScreenArg;

// What the gifts for one yuan and for ten have in common.
Activity smallGiftOf(const ScreenArg &arg, int kind); // what the screen was told, else the one offered in town
std::string spanOf(const DATA_TIME_ITEM &from, const DATA_TIME_ITEM &to);
