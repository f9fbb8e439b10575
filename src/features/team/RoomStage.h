#pragma once
#include "engine/Signal.h"
#include <functional>
#include <initializer_list>

class Layout;
class Node;
class RoleGraph;
class TeamRoom;
struct DATA_TEAM_MEMBER;
struct RoomEvent;

// Shows the members of a room as figures. They walk in from the side, and back there when they leave. The layout needs
// these nodes, with the slot's number at the end of a name:
//
//	nodeRoles		  parent of the figures; its children tagged 1, 2 ... mark their places
//	nodeStartPoint	  where the figures come from
//	nodePlayer1 ...	  a plate with ttfLeaderName1, ttfLeaderLevel1 and nodePower1
//	nodeBoss1 ...	  places of the bosses
class RoomStage {
public:
	RoomStage(Layout &layout, const TeamRoom &room);

	void showTeam(std::initializer_list<int> bossResIds); // replaces the previous figures
	void removeFigures();
	void onRoomEvent(const RoomEvent &event);

private:
	void addMemberFigure(int slot);
	void walkMemberOut(int slot);
	void showReadyState(int slot, bool isReady);
	void showNamePlates();
	void showNamePlate(int slot, const DATA_TEAM_MEMBER &member, Node &plate);
	void hideNamePlates();
	RoleGraph *findFigure(int slot) const;

	Layout &layout;
	const TeamRoom &room;
	Subscription arrivalSubscription;
};
