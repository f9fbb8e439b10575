#pragma once
#include "features/campwar/CampWarRules.h"

class Layout;
class ListItem;

// Fills a page of CampWarUI. `search` is called by the buttons that search for a target.
void renderCampWarPage(ListItem &cell, const CampWarPage &page, const std::function<void()> &search);

// The collected coins and gold fly up from their page with the amounts.
void playCollectedRewards(Layout &rewardPage, const RewardItems &rewards);
