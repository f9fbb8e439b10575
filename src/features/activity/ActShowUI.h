#pragma once
#include "config/tables/ActivityCfg.h"
#include "ui/Screen.h"

// The text of a permanent offer that has no screen of its own.
class ActShowUI : public Screen<ActShowUI> {
public:
	static constexpr const char *NAME = "ActShowUI";
	explicit ActShowUI(const ScreenArg &arg = {});

	void initUI() override;

private:
	ActivityRow offer;
};
