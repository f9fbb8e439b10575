#pragma once
#include "scene/Bout.h"

class Role;
class TeamRoom;

// One map of a fight that the server runs for a team. All begin together, and who falls goes on as a ghost.
class TeamFight : public Bout {
public:
	TeamFight(const TeamRoom &room, int map) : map(map), room(room) {}

	const int map; // of the run, from 1

	void preload(ObjMgr &preloads) override;
	void entered() override;
	void addPanels(Hud &hud) override;
	bool laterMap() override { return map > 1; }
	bool getsReady() override { return map == 1; }

private:
	void begin();
	void fell(Role &who);

	const TeamRoom &room;
};
