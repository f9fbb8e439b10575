#pragma once
#include "hud/Hud.h"

class Gauge;
class HPBarMove;
struct BattleAttr;

// The strip over a fight of one against one: both fighters, and between them the lamp whose light is their time. It
// takes the place of the corners of the battle's own HUD; stick and buttons stay.
class DuelUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::duel;
	DuelUI();

	void battleEventListener(const BattleEvent &event) override;

private:
	struct Side {
		std::string name; // in its nodes' names
		HPBarMove *life = nullptr;
		Gauge *force = nullptr;
	};

	void introduce(Side &side, const std::string &who, int level, int career, int gender);
	void showLife(const Side &side, const BattleAttr &attr, bool animated);
	void showForce(const Side &side, const BattleAttr &attr);

	Side hero{"Main"}, enemy{"Enemy"};
	bool numbers = true;
};
