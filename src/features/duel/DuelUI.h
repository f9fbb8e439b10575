#pragma once
#include "hud/FighterPanel.h"
#include "hud/Hud.h"

// The HUD of a duel: both fighters at the top of the screen, and the time left between them. It replaces the corners of
// the battle's own HUD; joystick and buttons stay.
class DuelUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::duel;
	DuelUI();

	void battleEventListener(const BattleEvent &event) override;

private:
	FighterPanel hero, enemy;
	bool showsNumbers = true;
};
