#include "config/tables/ActivityCfg.h"
#include <array>

template <class Fields> void fields(Fields &key, ActivityRow &row)
{
	key.rowId(row.id);
	key("icon", row.icon);
	key("title", row.title);
	key("desc", row.desc);
	key("open_time", row.open_time);
	key("open_ui_name", row.open_ui_name);
}

template <class Fields> void fields(Fields &key, ActivityTemplateRow &row)
{
	key.rowId(row.id);
	key("icon", row.icon);
	key("title", row.title);
	key("desc", row.desc);
	key("act_type", row.act_type);
}

template <class Fields> void fields(Fields &key, ActivityInstanceRow &row)
{
	key.rowId(row.id);
	key("act_template_id", row.act_template_id);
	key("is_hot", row.is_hot);
	key("param1", row.param1);
	key("param2", row.param2);
}

template <class Fields> void fields(Fields &key, ActivitySuiteRow &row)
{
	key.rowId(row.id);
	key("open_time", row.open_time);
	key("act_list", row.act_list);
}

template <class Fields> void fields(Fields &key, ChildRewardRow &row)
{
	key.rowId(row.id);
	key("rewards", row.rewards);
}

bool ActivitySuiteRow::isOpen(const std::tm &now) const
{
	if(open_time.size() < 12)
		return false;
	const auto threeNumbersAt = [&](int index) {
		return std::array{open_time[index], open_time[index + 1], open_time[index + 2]};
	};
	const auto firstDay = threeNumbersAt(0), startTime = threeNumbersAt(3);
	const auto lastDay = threeNumbersAt(6), endTime = threeNumbersAt(9);

	const std::array today{now.tm_year + 1900, now.tm_mon + 1, now.tm_mday};
	const std::array timeOfDay{now.tm_hour, now.tm_min, now.tm_sec};
	return firstDay <= today && today <= lastDay && startTime <= timeOfDay && timeOfDay <= endTime;
}

void ActivityCfg::load()
{
	readMainFile("ini/base_activity.ini");
	templates = readMap<ActivityTemplateRow>("ini/base_off_act_template.ini");
	instances = readMap<ActivityInstanceRow>("ini/base_off_act_instance.ini");
	suites = readMap<ActivitySuiteRow>("ini/base_off_act_suite.ini");
	childs = readMap<ChildRewardRow>("ini/base_child_reward.ini");
}
