#pragma once
#include "ui/Screen.h"

// Shown while the fight is paused because a player has lost the connection. Counts down the seconds left to reconnect.
class AbyssPauseUI : public Screen<AbyssPauseUI> {
public:
	static constexpr const char *NAME = "AbyssPauseUI";

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	void showSecondsLeft();

	int secondsLeft = 0;
};
