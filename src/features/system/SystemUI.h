#pragma once
#include "engine/Timers.h"
#include "ui/Screen.h"

// Shows the traffic with the game server and the frame rate, to players whom the server has given access.
class SystemUI : public Screen<SystemUI> {
public:
	static constexpr const char *NAME = "SystemUI";

	void initUI() override;
	void refresh() override;

private:
	Timer refreshTimer;
};
