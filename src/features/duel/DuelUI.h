#pragma once
#include "hud/FighterPanel.h"
#include "hud/Hud.h"

// The strip over a fight of one against one: both fighters, and between them the lamp whose light is their time. It
// takes the place of the corners of the battle's own HUD; stick and buttons stay.
class DuelUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::duel;
	DuelUI();

	void battleEventListener(const BattleEvent &event) override;

private:
	FighterPanel hero, enemy;
	bool numbers = true;
};
