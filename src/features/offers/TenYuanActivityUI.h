#pragma once
#include "features/activity/ActivityRecords.h"
#include "ui/Screen.h"

// A gift for ten yuan. Who pays leaves his number, and the operator's people write to him.
class TenYuanActivityUI : public Screen<TenYuanActivityUI> {
public:
	static constexpr const char *NAME = "TenYuanActivityUI";
	explicit TenYuanActivityUI(const ScreenArg &arg = {}); // as for the gift of one yuan

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void leaveNumber();

	const Activity event;
};
