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

// Over the battle for two flags: the hero and who leads the others in the corners, their companions below them, between
// them the whole field in small; and how long the hero still lies. Stick and buttons are those of every battle.
class Team3v3FightingUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::team3v3;
	Team3v3FightingUI();

	void battleEventListener(const BattleEvent &event) override;
	void updateView(double dt) override;

	void startRecoverTimer(double seconds); // until he is back
	void stopRecoverTimer();

private:
	struct Side {
		std::string companions; // how their panels are named
		const char *dot; // their mark on the small map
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
	FighterPanel *panelOf(ObjId who); // null for companions

	FighterPanel hero, enemy;
	ObjId heroId, enemyId;
	std::map<ObjId, Companion> companions;
	MiniMap *map = nullptr;
	CountDown recovery;
	double recoversIn = 0; // seconds, at first
	Subscription totals, revivals;
};
