#pragma once
#include "core/Enums.h"
#include "core/Event.h"

// The differences between the kinds of teams; TeamKind.cpp has a row for each kind. Features that only one kind has are
// in its controller instead.
struct TeamKind {
	int slotCount = 0; // slots in a room; 0 for the number that the server sends
	bool closesGaps = false; // fills gaps between members when the server sends the team
	bool choosesBarrier = false; // The leader may choose another barrier for the same team.
	bool unknownChangeIsLeaving = true; // An unknown type of change means that a member has left.
	// A friend's invitation asks the player at once; if false, it stays pending in town like all others.
	bool asksAtOnceForFriends = true;
	bool canInviteTeamMembers = false; // Players who have a team can still be invited.
	bool closesIfDissolvingFails = false; // closes the room's screen even if the server refuses to dissolve the team
	int invitationIcon = 0; // a TownOffer: the icon in town for a pending invitation
	EventName<> invitationEvent{}; // fired when that icon appears or disappears
};

const TeamKind &getTeamKind(TeamSysType::Value type);
