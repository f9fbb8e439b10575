/*
 * Keeps each player's counters for events, hands out or announces the steps they reach, and saves
 * them. A record is stored under the event's id and stamped with the opening and, for daily
 * events, the day. Changes to the counters go through changeActivityProgress(), which replaces a
 * record with an outdated stamp; readActivityProgress() leaves such a record in place and returns
 * empty progress instead. Rankings read the same records, so their rewards must be mailed before a
 * record is replaced.
 */
#include "gameserver/ActivityProgress.h"
#include "config/tables/ActivityCfg.h"
#include "gameserver/Activities.h"
#include "gameserver/ActivityRanks.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Mail.h"
#include "gameserver/Progress.h"
#include "gameserver/Welfare.h"

namespace {
// The events that count anew each day.
int currentDayForEvent(const ActivityInstanceRow &row) // 0 for all other events
{
	using enum ActivityKind::Value;
	constexpr int DAILY[] = {dailyTasks, todaysRecharge, todaysSpending, todaysDraws, todaysMerchant, todaysGlow};
	const bool isDaily = std::ranges::count(DAILY, row.act_template_id) > 0;
	return isDaily ? the<Days>().dayNumber() : 0;
}

bool isFromCurrentOpening(const ActivityProgress &progress, const ActivityCalendar::Event &event)
{
	const bool isSameOpening = progress.suiteId == event.suite->id;
	// A record that was just created has suiteId 0. It must not pass as continued, or
	// changeActivityProgress() would never stamp it with an opening.
	const bool isContinued = progress.suiteId && keepsActivityProgress(*event.row);
	return (isSameOpening || isContinued) && progress.day == currentDayForEvent(*event.row);
}

bool countsLoginDays(const ActivityInstanceRow &row)
{
	return row.act_template_id == ActivityKind::loginDays || row.act_template_id == ActivityKind::mergedLoginDays;
}

// ---------------------------------------------------------------- rewards without a claim

bool isFirstRecharge(int kind)
{
	return kind == ActivityKind::firstRecharge || kind == ActivityKind::mergedFirstRecharge;
}

// Daily tasks and first recharges give their rewards automatically.
void giveReachedSteps(Player &player, const ActivityInstanceRow &row, ActivityProgress &progress, int score)
{
	const ActivityTemplateRow &eventTexts = *table<ActivityCfg>().getTemplatesByID(row.act_template_id);
	for(auto &step : parseActivitySteps(row, player.role.ga.career)) {
		// The insertion happens only once the level is reached, and reports true only the first
		// time, so a step is given once per record however often the score is checked.
		const bool isNew = score >= step.level && progress.claimedSteps.insert({step.type, step.level}).second;
		if(!isNew)
			continue;
		if(isFirstRecharge(row.act_template_id))
			putIntoMailBox(player, {.sender_name = "system",
									.title = eventTexts.title,
									.content = eventTexts.desc,
									.attachment = step.rewards});
		else
			giveRewards(player, step.rewards);
	}
}

const Kept keptEvents("events", [](Player &player, Archive &archive) {
	auto &activities = player.data<PlayerActivities>();
	archive(activities.hasFund, activities.cooldownEnds);
	archive.serializeKeys(activities.progressByEvent);
	// The keys come first so that, on loading, the entries exist before this loop fills in their
	// values.
	for(auto &[eventId, progress] : activities.progressByEvent)
		archive(progress.suiteId, progress.day, progress.counts, progress.claimedSteps, progress.rankRewardSent);

	// Forget events that have been removed from the tables since the last run.
	const auto &knownEvents = table<ActivityCfg>().getActivityInstances();
	// mailRewardsOfEndedRankings() looks up the table row of a record with at(), which would throw
	// for an id that is no longer known.
	std::erase_if(activities.progressByEvent, [&](auto &entry) { return !knownEvents.contains(entry.first); });
});
}

bool keepsActivityProgress(const ActivityInstanceRow &row)
{
	return row.param1 < 0;
}

const ActivityProgress &readActivityProgress(Player &player, const ActivityCalendar::Event &event)
{
	static const ActivityProgress NO_PROGRESS;
	const auto &progressByEvent = player.data<PlayerActivities>().progressByEvent;
	const auto progress = progressByEvent.find(event.row->id);
	const bool hasProgress = progress != progressByEvent.end() && isFromCurrentOpening(progress->second, event);
	return hasProgress ? progress->second : NO_PROGRESS;
}

ActivityProgress &changeActivityProgress(Player &player, const ActivityCalendar::Event &event)
{
	ActivityProgress &progress = player.data<PlayerActivities>().progressByEvent[event.row->id];
	if(!isFromCurrentOpening(progress, event)) {
		// Needs the old suiteId and the old counts, so it must come before the assignment below. A
		// new record has suiteId 0, for which nothing is mailed.
		mailRankRewards(player.server, *event.row, progress.suiteId); // nobody may have played since that ranking ended
		progress = {.suiteId = event.suite->id, .day = currentDayForEvent(*event.row)};
	}
	return progress;
}

int activityScore(Player &player, const ActivityCalendar::Event &event, int type)
{
	const auto &counts = readActivityProgress(player, event).counts;
	if(countsLoginDays(*event.row)) {
		const bool isTodayRecorded = counts.contains(the<Days>().dayNumber());
		// Today counts even before recordLoginDay() has stored it: with three earlier days
		// recorded, the score is 4 both before and after today is added.
		return counts.size() + (isTodayRecorded ? 0 : 1);
	}

	switch(event.row->act_template_id) {
	case ActivityKind::powerSteps: return player.role.ba.power;
	case ActivityKind::levelSteps:
	case ActivityKind::fund: return player.role.ga.lv;
	case ActivityKind::guildLevels: {
		const auto guild = Guild::of(player);
		return guild ? guild->level : 0;
	}
	default: {
		const auto count = counts.find(type);
		return count == counts.end() ? 0 : count->second;
	}
	}
}

void recordLoginDay(Player &player)
{
	// The day number is the key, so logging in again on the same day adds no further entry.
	for(auto &event : the<ActivityCalendar>().openEvents())
		if(countsLoginDays(*event.row))
			changeActivityProgress(player, event).counts[the<Days>().dayNumber()] = 1;
}

void countActivityProgress(Player &player, int kind, int count, int type)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	if(!event)
		return;
	ActivityProgress &progress = changeActivityProgress(player, *event);
	const int oldTotal = progress.counts[type], newTotal = oldTotal + count;
	progress.counts[type] = newTotal;
	if(isFirstRecharge(kind) || kind == ActivityKind::dailyTasks)
		return giveReachedSteps(player, *event->row, progress, newTotal);

	// In other events, players claim the rewards, and the icon in town shows their number.
	const bool reachesStep =
		std::ranges::any_of(parseActivitySteps(*event->row, player.role.ga.career), [&](auto &step) {
			// Comparing both totals finds the steps crossed by this change: going from 3 to 7
			// reaches a step at 5, but not one at 3, which was reached before.
			return step.type == type && oldTotal < step.level && step.level <= newTotal;
		});
	if(reachesStep)
		sendBadgeCounts(player);
}

void recordBestActivityResult(Player &player, int kind, int result)
{
	const auto *event = the<ActivityCalendar>().findOpenEvent(kind);
	if(!event)
		return;
	int &best = changeActivityProgress(player, *event).counts[0];
	// Type 0 is where pointsOfPlayer() looks for the points of a ranking. A negative result is
	// never stored, because a new counter starts at 0.
	best = std::max(best, result);
}

void startActivityCooldown(Player &player, int kind, double seconds)
{
	// Storing the end instead of the time left lets the cooldown run on while the player is away.
	player.data<PlayerActivities>().cooldownEnds[kind] = now() + seconds;
}

double remainingActivityCooldown(Player &player, int kind)
{
	return std::max(0.0, player.data<PlayerActivities>().cooldownEnds[kind] - now());
}
