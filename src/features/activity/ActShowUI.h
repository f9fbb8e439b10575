#pragma once
#include "config/tables/ActivityCfg.h"
#include "ui/Screen.h"

// The words of an offer that always stands and leads nowhere.
class ActShowUI : public Screen<ActShowUI> {
public:
	static constexpr const char *NAME = "ActShowUI";
	explicit ActShowUI(const ScreenArg &arg = {});

	void initUI() override;

private:
	ActivityRow offer;
};
