#pragma once
#include "config/tables/ActivityCfg.h"
#include "features/activity/ActivityRecords.h"
#include <functional>

// A button on a page of the activity centre. It opens the event's screen, or does something at once.
struct PageButton {
	std::string label;
	std::function<void()> onTap; // called by a tap; empty while the event is closed
	bool isSecondary = false;
};

// The first button is the main one, unless it is `isSecondary`.
std::vector<PageButton> listPageButtons(const Activity &act);
std::vector<PageButton> listPageButtons(const ActivityRow &offer);
