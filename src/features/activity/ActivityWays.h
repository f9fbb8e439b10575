#pragma once
#include "config/tables/ActivityCfg.h"
#include "features/activity/ActivityRecords.h"
#include <functional>

// A button of a page of the activity centre: to where the event is played, or what is done at once.
struct ActivityWay {
	std::string label;
	std::function<void()> go; // none while the event is closed
	bool beside = false; // not what the player is to do
};

std::vector<ActivityWay> waysOf(const Activity &act); // the first is the one that matters, if it isn't beside
std::vector<ActivityWay> waysOf(const ActivityRow &offer);
