#pragma once
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// A gift for one yuan, in a few parts.
class OneRmbActUI : public Screen<OneRmbActUI> {
public:
	static constexpr const char *NAME = "OneRmbActUI";
	// Takes an event of the activity centre; by default the one offered in town.
	explicit OneRmbActUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	Activity event;
	List<ActivityTier> *gifts = nullptr;
};
