#pragma once
#include "config/Table.h"
#include <ctime>

struct ActivityRow {
	int id = 0;
	std::string icon; // a file in images/activity/
	std::string title, desc;
	// Year, month and day of the first day, then of the last day. With fewer than six numbers, the activity is always
	// open.
	std::vector<int> open_time;
	// Screen that the button opens: online, daily, level or arena. "na" opens a page that shows `desc`.
	std::string open_ui_name = "na";
};

// The texts that all server events of one kind share.
struct ActivityTemplateRow {
	int id = 0;
	int icon = 0;
	std::string title, desc;
	int act_type = 0; // content of the page: 2 progress, 3 ranking, 4 the player's own number, 5 draws, 6 composing
};

struct ActivityInstanceRow {
	int id = 0;
	int act_template_id = 0, is_hot = 0, param1 = 0;
	std::string param2;
};

struct ActivitySuiteRow {
	int id = 0;
	std::vector<int> open_time; // first day, daily start time, last day, daily end time; three numbers for each
	std::vector<int> act_list;

	bool isOpen(const std::tm &now) const; // whether the day and the time of day are within open_time
};

struct ChildRewardRow {
	int id = 0;
	std::vector<RewardEntry> rewards;
};

class ActivityCfg : public Table<ActivityRow> {
public:
	void load() override;
	const std::map<int, ActivityRow> &getActivities() const { return all(); }
	const ActivityTemplateRow *getTemplatesByID(int id) const { return findRow(templates, id); }
	const std::map<int, ActivityInstanceRow> &getActivityInstances() const { return instances; }
	const std::map<int, ActivitySuiteRow> &getActivitySuites() const { return suites; }
	const ChildRewardRow *getRewards() const { return findRow(childs, 1); } // possible prizes of the box hunt

private:
	std::map<int, ActivityTemplateRow> templates;
	std::map<int, ActivityInstanceRow> instances;
	std::map<int, ActivitySuiteRow> suites;
	std::map<int, ChildRewardRow> childs;
};
