/*
 * Holds one constant row of rules for each kind of team and picks the row by type, so that
 * TeamRoom can share its code between them.
 */
#include "features/team/TeamKind.h"
#include "hud/NoticeEvents.h"
#include "ui/Functions.h"

namespace {
constexpr TeamKind DUNGEON{.slotCount = 3,
						   .closesGaps = true,
						   .choosesBarrier = true,
						   .invitationIcon = TownOffer::TeamDungeonInvite,
						   .invitationEvent = ON_TEAM_DUNGEON_INVITATION_STATUS},
	THREE{.unknownChangeIsLeaving = false,
		  .asksAtOnceForFriends = false,
		  .invitationIcon = TownOffer::Team3v3Invite,
		  .invitationEvent = ON_TEAM_3V3_INVITATION_STATUS},
	ABYSS{.slotCount = 2,
		  .canInviteTeamMembers = true,
		  .closesIfDissolvingFails = true,
		  .invitationIcon = TownOffer::AbyssInvite,
		  .invitationEvent = ON_ABYSS_INVITE_RECEIVED};
}

// The rows are constants of the program, so the reference stays valid.
const TeamKind &getTeamKind(TeamSysType::Value type)
{
	switch(type) {
	case TeamSysType::team_dungeon: return DUNGEON;
	case TeamSysType::team_3v3: return THREE;
	default: return ABYSS;
	}
}
