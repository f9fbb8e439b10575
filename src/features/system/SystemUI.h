#pragma once
#include "engine/Timers.h"
#include "ui/Screen.h"

// Bytes on the line to the game server, and frames a second: for a player whom the server lets look.
class SystemUI : public Screen<SystemUI> {
public:
	static constexpr const char *NAME = "SystemUI";

	void initUI() override;
	void refresh() override;

private:
	Timer clock;
};
