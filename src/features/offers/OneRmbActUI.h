#pragma once
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// A gift for one yuan. It consists of several packages that the player claims one by one.
class OneRmbActUI : public Screen<OneRmbActUI> {
public:
	static constexpr const char *NAME = "OneRmbActUI";
	// Shows the event that the activity centre passes. Without an argument, shows the one offered in town.
	explicit OneRmbActUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void renderGift(ListItem &cell, const ActivityTier &tier);

	Activity event;
	List<ActivityTier> *gifts = nullptr;
};
