#pragma once
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"

// A gift for ten yuan. A player who has paid enters his QQ number, and the operator's staff contacts him.
class TenYuanActivityUI : public Screen<TenYuanActivityUI> {
public:
	static constexpr const char *NAME = "TenYuanActivityUI";
	// Shows the event that the activity centre passes. Without an argument, shows the one offered in town.
	explicit TenYuanActivityUI(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void submitQQNumber();

	const Activity event;
};
