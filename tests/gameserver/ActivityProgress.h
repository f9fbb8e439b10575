#pragma once
#include "gameserver/ActivityCalendar.h"
#include <map>
#include <set>

class Player;

// A player's progress in an event, which normally starts anew each time the event opens.
struct ActivityProgress {
	int suiteId = 0; // the opening of the event in which the player made this progress
	int day = 0; // only for events that count anew each day, else 0
	std::map<int, int> counts; // by type, 0 for events without types; by day for events that count login days
	std::set<std::pair<int, int>> claimedSteps; // type and level of each
	bool rankRewardSent = false;
};

struct PlayerActivities {
	std::map<int, ActivityProgress> progressByEvent; // may be from earlier openings
	bool hasFund = false; // has bought the fund
	std::map<int, double> cooldownEnds; // on the wall clock, by ActivityKind
};

// The player's progress since the event has opened.
const ActivityProgress &readActivityProgress(Player &player, const ActivityCalendar::Event &event);
// The same, for changes.
ActivityProgress &changeActivityProgress(Player &player, const ActivityCalendar::Event &event);

// Whether the players' progress continues when the event opens again.
bool keepsActivityProgress(const ActivityInstanceRow &row);

// The number that is compared with the level of the event's steps. `type` is only needed for events with several types
// of steps.
int activityScore(Player &player, const ActivityCalendar::Event &event, int type = 0);
void recordLoginDay(Player &player); // for events about login days
