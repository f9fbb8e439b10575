#pragma once
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The ranking of an event, with the rewards of each place.
class ActivityRankUI : public Screen<ActivityRankUI> {
public:
	static constexpr const char *NAME = "ActivityRankUI";
	explicit ActivityRankUI(const ScreenArg &arg = {});
	template <class Event> // any record with the event's ids
	requires requires(const Event &event) { event.act_temp_id; }
	explicit ActivityRankUI(const Event &event) : request{event.act_suite_id, event.act_ins_id, event.act_temp_id} {}

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	RequestActivityRank request;
	List<DATA_ACT_RANK> *players = nullptr;
};
