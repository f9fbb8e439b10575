#pragma once
#include "ui/Screen.h"

// The manager: he offers his services, or tells what he has done and hands over the takings.
class CampManagerUI : public Screen<CampManagerUI> {
public:
	static constexpr const char *NAME = "CampManagerUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	static void employ_manager_success();

private:
	void showDeeds();
	void showTakings();
};
