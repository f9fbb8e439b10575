#pragma once
#include "engine/Timers.h"
#include "ui/Screen.h"

// Traffic with the game server and frame rate, for players whom the server allows it.
class SystemUI : public Screen<SystemUI> {
public:
	static constexpr const char *NAME = "SystemUI";

	void initUI() override;
	void refresh() override;

private:
	Timer clock;
};
