#pragma once
#include "ui/Screen.h"

// Who may join the guild: three doors.
class UnionSettingUI : public Screen<UnionSettingUI> {
public:
	static constexpr const char *NAME = "UnionSettingUI";
	void initUI() override;

private:
	void choose(int type);
	int applyType = 0; // nobody tells what holds now
};
