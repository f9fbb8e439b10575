#pragma once
#include "ui/Screen.h"

// Sets who may call the guild's boss: only the chief, or the deputies, too.
class UnionCallSetting : public Screen<UnionCallSetting> {
public:
	static constexpr const char *NAME = "UnionCallSetting";
	void initUI() override;

private:
	void selectCallOption(int newOption);
	int option = 1;
};
