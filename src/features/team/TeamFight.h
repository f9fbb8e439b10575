#pragma once
#include "net/messages/pt_24.h"
#include "scene/Bout.h"

class Role;

// One map of a fight that the server runs for a team. Who falls goes on as a ghost.
class TeamFight : public Bout {
public:
	TeamFight(DATA_TEAM_INFO_DETAIL team, int map) : team(std::move(team)), map(map) {}

	const DATA_TEAM_INFO_DETAIL team; // as it went in: it may part meanwhile
	const int map; // of the run, from 1

	void preload(ObjMgr &preloads) override;
	void entered() override;
	void addPanels(Hud &hud) override;
	bool laterMap() override { return map > 1; }
	bool getsReady() override { return map == 1; }

private:
	void fell(Role &who);
};
