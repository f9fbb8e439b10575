#pragma once
#include "ui/Screen.h"

// Sets who may join the guild.
class UnionSettingUI : public Screen<UnionSettingUI> {
public:
	static constexpr const char *NAME = "UnionSettingUI";
	void initUI() override;

private:
	void selectApplyType(int type);
	int applyType = 0; // the initial choice, since the server doesn't send the current setting
};
