#pragma once
#include "ui/Screen.h"

// The manager of the barracks. The player can hire him, see what he has done, and collect the rewards.
class CampManagerUI : public Screen<CampManagerUI> {
public:
	static constexpr const char *NAME = "CampManagerUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	static void employ_manager_success();

private:
	void showManagerLog();
	void showManagerRewards();
};
