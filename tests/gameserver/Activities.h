#pragma once
#include "features/activity/ActivityKind.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"

struct ActivityInstanceRow;
struct ActivitySuiteRow;

// Which events are open, by the game's calendar and the<Days>(). For tests and play all can be:
// the<ActivityCalendar>().all = true, or ./play --events all.
class ActivityCalendar {
public:
	struct Event {
		const ActivitySuiteRow *suite;
		const ActivityInstanceRow *row;
	};

	bool all = false;
	std::vector<Event> open() const; // the hot ones first
	const Event *find(int kind); // an open one of this template, null for none
	int changes(); // another number whenever others are open

private:
	std::vector<Event> now;
	int minute = -1, number = 0;
};

// What a player has to reach, and what it gives him.
struct ActivityStep {
	int type = 0, level = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
std::vector<ActivityStep> stepsOf(const ActivityInstanceRow &row, int career = 0);

// An event that can't be played again at once, until gold ends that.
void letRest(Player &player, int kind, double seconds);
double restOf(Player &player, int kind);

std::vector<int> lampsInBarriers(); // which a barrier may bring, as long as some event wants them
std::optional<DATA_ACT_INFO> activityRecord(Player &player, int kind); // of an open one
int activitiesWaiting(Player &player); // where he has something to claim

// What he does for an event. Levels, power, visits and the guild they know. Draws have a type, 1 for coins and 2 for
// gold, jade its level.
void countForActivities(Player &player, int kind, int times = 1, int type = 0);
void reachForActivities(Player &player, int kind, int number); // where only the most at a time counts
