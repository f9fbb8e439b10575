#pragma once
#include "core/Event.h"
#include "hud/FighterPanel.h"
#include "hud/Hud.h"
#include "net/ObjId.h"
#include "ui/widgets/CountDown.h"

class MiniMap;
class Obj;
struct DATA_TEAM_INFO_DETAIL;
struct DATA_TEAM_MEMBER;

// The HUD of the battle for two flags: the hero and the opponents' leader in the corners, their team mates below them,
// a small map between them, and the countdown to the hero's revival. Stick and buttons belong to the usual HUD.
class Team3v3FightingUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::team3v3;
	Team3v3FightingUI();

	void battleEventListener(const BattleEvent &event) override;
	void updateView(double dt) override;

	void startRecoverTimer(double seconds); // seconds until the hero's revival
	void stopRecoverTimer();

private:
	struct Side {
		std::string companions; // name of the team mates' panels, without the number
		const char *dot; // mark of the team on the small map
	};
	struct Companion {
		Gauge *life;
		Node *fallen;
	};

	void moveButtons();
	void makeMap();
	void showTeam(const DATA_TEAM_INFO_DETAIL &team, ObjId first, FighterPanel &panel, const Side &side);
	void introduce(Node &panel, const DATA_TEAM_MEMBER &who);
	void showLife(const Obj &who);
	void revived(const Obj &who);
	void showTotals();
	FighterPanel *panelOf(ObjId who); // null for team mates

	FighterPanel hero, enemy;
	ObjId heroId, enemyId;
	std::map<ObjId, Companion> companions;
	MiniMap *map = nullptr;
	CountDown recovery;
	double recoversIn = 0; // the whole countdown in seconds
	Subscription totals, revivals;
};
