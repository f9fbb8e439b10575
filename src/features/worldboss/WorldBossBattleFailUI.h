#pragma once
#include "ui/Screen.h"

// Shown when the world boss has defeated the hero. The player can pay for an immediate revival, leave, or wait until
// the server revives the hero.
class WorldBossBattleFailUI : public Screen<WorldBossBattleFailUI> {
public:
	static constexpr const char *NAME = "WorldBossBattleFailUI";
	void initUI() override;
};
