#pragma once
#include "core/Enums.h"
#include "core/Event.h"

// What the kinds of teams differ in, a row each. What only one of them does stands in its controller.
struct TeamKind {
	int places = 0; // in a room; 0 for as many as the server names
	bool closesRanks = false; // who is there when the player comes takes the first places
	bool choosesBarrier = false; // the leader may go elsewhere with the same team
	bool anyChangeIsLeaving = true; // one that it doesn't know means that somebody has left
	bool asksAtOnce = true; // when a friend invites; else every invitation waits in town
	bool invitedInTeam = false; // also who has a team is
	bool closesOnceOut = false; // the room's screen, which has no other way out
	int offer = 0; // TownOffer: the icon of an invitation that waits
	EventName<> offerChanged{}; // tells the town
};

const TeamKind &teamKind(TeamSysType::Value type);
