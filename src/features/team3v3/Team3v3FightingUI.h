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
	struct TeamLook {
		const char *teamMatePanels[2]; // names of the panels
		const char *dot; // mark of the team on the small map
	};
	struct TeamMate {
		Gauge *life;
		Node *defeatedMark;
	};

	void moveExitButtonBelowTeam();
	void createMiniMap();
	void showTeam(const DATA_TEAM_INFO_DETAIL &team, ObjId mainPlayerId, FighterPanel &mainPanel, const TeamLook &look);
	void showTeamMate(Node &panel, const DATA_TEAM_MEMBER &teamMate);
	void showLife(const Obj &fighter);
	void showLife(ObjId fighterId, double life, double limit);
	void onFighterLeft(ObjId fighterId);
	void onRevived(const Obj &fighter);
	void showStatistics();
	FighterPanel *findMainPanel(ObjId fighterId); // null for team mates

	FighterPanel hero, enemy;
	ObjId heroId, enemyId;
	std::map<ObjId, TeamMate> teamMates; // of both teams
	MiniMap *map = nullptr;
	CountDown reviveCountdown;
	double countdownSeconds = 0; // length of the whole countdown
	Subscription statisticsSubscription, reviveSubscription, leaveSubscription;
};
