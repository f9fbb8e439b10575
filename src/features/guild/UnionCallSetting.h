#pragma once
#include "ui/Screen.h"

// Sets who may call the guild's boss: only the chief, or the deputies, too.
class UnionCallSetting : public Screen<UnionCallSetting> {
public:
	static constexpr const char *NAME = "UnionCallSetting";
	enum Option { CHIEF_ONLY = 1, CHIEF_AND_DEPUTIES }; // values of `guild_boss_option`
	void initUI() override;

private:
	void selectOption(Option newOption);
	Option option = CHIEF_ONLY;
};
