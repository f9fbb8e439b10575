#pragma once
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

std::vector<DATA_ACT_RANK> activityRanks(Player &player); // who plays with him, the best first

// An event that can't be played again at once, until gold ends that.
void letRest(Player &player, int kind, double seconds);
double restOf(Player &player, int kind);

std::optional<DATA_ACT_INFO> activityRecord(Player &player, int kind); // of an open one
int activitiesWaiting(Player &player); // where he has something to claim

// Something that events of this template count was done: a draw, a purchase. Levels and power they know.
void countForActivities(Player &player, int kind, int times = 1);
void reachForActivities(Player &player, int kind, int number); // where only the most at a time counts
