#pragma once
#include "ui/Screen.h"

// Who may call the guild's beast: its chief alone, or his deputies too.
class UnionCallSetting : public Screen<UnionCallSetting> {
public:
	static constexpr const char *NAME = "UnionCallSetting";
	void initUI() override;

private:
	void choose(int which);
	int option = 1;
};
