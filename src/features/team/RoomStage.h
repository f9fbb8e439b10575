#pragma once
#include "engine/Signal.h"
#include <functional>
#include <initializer_list>

class Layout;
class Node;
class RoleGraph;
class TeamRoom;
struct RoomNews;

// Those who gather in a room as they stand before the fight: each comes in from the side, and goes back there when he
// leaves. What the layout has for it, with the slot's number at the end of a name:
//
//	nodeRoles		  where they stand: its children tagged 1, 2 ... are their places
//	nodeStartPoint	  from where they come
//	nodePlayer1 ...	  a plate with ttfLeaderName1, ttfLeaderLevel1 and nodePower1
//	nodeBoss1 ...	  who waits for them
class RoomStage {
public:
	RoomStage(Layout &form, const TeamRoom &room);

	void showTeam(std::initializer_list<int> bosses); // in place of who stood there
	void clear();
	void follow(const RoomNews &news);

private:
	void come(int slot);
	void go(int slot);
	void showReady(int slot, bool ready);
	void showPlates();
	void hidePlates();
	RoleGraph *figure(int slot) const;

	Layout &form;
	const TeamRoom &room;
	Subscription arrivals;
};
