/*
 * Works out which events are open and turns their table rows into steps. openEvents() computes the
 * list afresh, while findOpenEvent() and version() share a stored list that is renewed when the
 * minute or allOpen changes.
 */
#include "gameserver/ActivityCalendar.h"
#include "config/tables/ActivityCfg.h"
#include "core/Texts.h"
#include "gameserver/Days.h"
#include "gameserver/Progress.h"
#include <algorithm>
#include <set>

std::vector<ActivityCalendar::Event> ActivityCalendar::openEvents() const
{
	const auto &knownEvents = table<ActivityCfg>().getActivityInstances();
	std::vector<Event> events;
	std::set<int> addedIds;
	for(auto &[suiteId, suite] : table<ActivityCfg>().getActivitySuites()) {
		if(!allOpen && !suite.isOpen(the<Days>().date()))
			continue;
		for(const int eventId : suite.act_list) {
			const auto row = knownEvents.find(eventId);
			if(row != knownEvents.end() && addedIds.insert(eventId).second)
				events.push_back({&suite, &row->second});
		}
	}
	// A stable sort keeps the order of the suites among events with equal is_hot.
	std::ranges::stable_sort(events, std::greater(), [](auto &event) { return event.row->is_hot; });
	return events;
}

// The pointer leads into currentEvents, so it is valid only until a later call renews that list.
const ActivityCalendar::Event *ActivityCalendar::findOpenEvent(int kind)
{
	updateOncePerMinute();
	const auto it = std::ranges::find(currentEvents, kind, [](auto &event) { return event.row->act_template_id; });
	return it == currentEvents.end() ? nullptr : &*it;
}

int ActivityCalendar::version()
{
	updateOncePerMinute();
	return versionNumber;
}

void ActivityCalendar::updateOncePerMinute()
{
	constexpr int HOURS_PER_DAY = 24, MINUTES_PER_HOUR = 60;
	const std::tm date = the<Days>().date();
	const int hour = the<Days>().dayNumber() * HOURS_PER_DAY + date.tm_hour;
	// Day 2 at 3:05 is hour 51 and minute 3065. allOpen is part of the key so that switching it
	// takes effect at once.
	const std::pair minute(hour * MINUTES_PER_HOUR + date.tm_min, allOpen);
	if(checkedMinute == minute)
		return;
	checkedMinute = minute;

	auto newEvents = openEvents();
	// Compares rows in order, so a changed order also raises the version, but a changed suite
	// alone doesn't.
	if(!std::ranges::equal(currentEvents, newEvents, {}, &Event::row, &Event::row))
		versionNumber++;
	currentEvents = std::move(newEvents);
}

std::vector<ActivityStep> parseActivitySteps(const ActivityInstanceRow &row, int career)
{
	std::vector<ActivityStep> steps;
	// "2,30:..." gives type 2 and level 30, "30:..." gives type 0 and level 30. Parts without a
	// colon or a number are skipped.
	for(auto &part : split(row.param2, "#")) { // "level:rewards" or "type,level:rewards"
		const size_t colon = part.find(':');
		const auto typeAndLevel = parseIntegers(part.substr(0, colon));
		if(typeAndLevel.empty() || colon == std::string::npos)
			continue;
		steps.push_back({.type = typeAndLevel.size() > 1 ? typeAndLevel[0] : 0,
						 .level = typeAndLevel.back(),
						 .rewards = rewardsForCareer(parseRewards(part.substr(colon + 1)), career)});
	}
	return steps;
}

std::vector<int> lampsDroppedInBarriers()
{
	constexpr int RIVER_LAMPS[] = {91410001, 91410002, 91410003}, MAGPIE_LAMP = 91410004;
	std::vector<int> lamps;
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::riverLamps))
		lamps.assign(std::begin(RIVER_LAMPS), std::end(RIVER_LAMPS));
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::magpieBridge))
		lamps.push_back(MAGPIE_LAMP);
	return lamps;
}
