#pragma once
#include "config/tables/ActivityCfg.h"
#include "features/activity/ActivityRecords.h"
#include <functional>

// A button on a page of the activity centre. It opens the event's screen, or does something at once.
struct ActivityWay {
	std::string label;
	std::function<void()> go; // called by a tap; empty while the event is closed
	bool beside = false;
};

std::vector<ActivityWay> waysOf(const Activity &act); // the first is the main button, unless it is `beside`
std::vector<ActivityWay> waysOf(const ActivityRow &offer);
