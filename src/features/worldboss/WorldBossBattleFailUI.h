#pragma once
#include "ui/Screen.h"

// The hero has fallen to the world boss. Until the server raises him again the player may pay for it, or leave.
class WorldBossBattleFailUI : public Screen<WorldBossBattleFailUI> {
public:
	static constexpr const char *NAME = "WorldBossBattleFailUI";
	void initUI() override;
};
