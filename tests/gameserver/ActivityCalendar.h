#pragma once
#include "features/activity/ActivityKind.h"
#include "net/messages/Records.h"
#include <vector>

struct ActivityInstanceRow;
struct ActivitySuiteRow;

// Knows which events are open, from the event tables and the<Days>(). Tests and `./play --events all` can open all.
class ActivityCalendar {
public:
	struct Event {
		const ActivitySuiteRow *suite; // a group of events that are open at the same time
		const ActivityInstanceRow *row;
	};

	bool allOpen = false;
	std::vector<Event> openEvents() const; // events marked as hot come first
	const Event *findOpenEvent(int kind); // the open event of this ActivityKind, null if there is none
	int version(); // a number that changes whenever an event opens or closes

private:
	void updateOncePerMinute();

	std::vector<Event> currentEvents;
	std::pair<int, bool> checkedMinute; // with the value of allOpen
	int versionNumber = 0;
};

// One tier of an event: the number that the player has to reach (`level`), and the rewards for it.
struct ActivityStep {
	int type = 0, level = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
std::vector<ActivityStep> parseActivitySteps(const ActivityInstanceRow &row, int career = 0);

std::vector<int> lampsDroppedInBarriers(); // goods ids of the lamps that barriers may drop while an event needs them
