#pragma once
#include "ui/Screen.h"

// Everything stands still: one lamp burns for the one who has lost his line, for so many seconds.
class AbyssPauseUI : public Screen<AbyssPauseUI> {
public:
	static constexpr const char *NAME = "AbyssPauseUI";

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	void showTime();

	int left = 0; // seconds
};
