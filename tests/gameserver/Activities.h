#pragma once
#include "features/activity/ActivityKind.h"
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"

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
	std::vector<Event> currentEvents;
	int checkedMinute = -1, versionNumber = 0;
};

// One tier of an event: the number that the player has to reach (`level`), and the rewards for it.
struct ActivityStep {
	int type = 0, level = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
std::vector<ActivityStep> parseActivitySteps(const ActivityInstanceRow &row, int career = 0);

// Cooldown of an event. The player can pay gold to end it.
void startActivityCooldown(Player &player, int kind, double seconds);
double remainingActivityCooldown(Player &player, int kind);

std::vector<int> lampsDroppedInBarriers(); // goods ids of the lamps that barriers may drop while an event needs them
std::optional<DATA_ACT_INFO> makeActivityInfo(Player &player, int kind); // empty if the event isn't open
int countClaimableActivities(Player &player);

// Counts something that the player did for an event. Not needed for events about power, hero level, guild level and
// login days, which read the current value. `type` is 1 for draws with coins and 2 for draws with gold; for jade it is
// the level of the jade.
void countActivityProgress(Player &player, int kind, int count = 1, int type = 0);
// For events that only count the player's best result.
void recordBestActivityResult(Player &player, int kind, int result);
