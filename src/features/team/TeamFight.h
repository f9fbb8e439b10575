#pragma once
#include "net/messages/pt_24.h"
#include "scene/Bout.h"

class Role;

// One map of a fight that the server runs for a team. Defeated members stay as ghosts, who can only watch.
class TeamFight : public Bout {
public:
	TeamFight(DATA_TEAM_INFO_DETAIL team, int mapNumber) : team(std::move(team)), mapNumber(mapNumber) {}

	const DATA_TEAM_INFO_DETAIL team; // the team at the start; it may break up during the fight
	const int mapNumber; // number of the map in this run, from 1

	void preloadFighters(ObjMgr &preloads) override;
	void onHeroEntered() override;
	void addHudPanels(Hud &hud) override;
	bool continuesPreviousMap() override { return mapNumber > 1; }
	bool showsReadySign() override { return mapNumber == 1; }

private:
	void onDefeated(Role &fighter);
};
