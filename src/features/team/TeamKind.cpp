#include "features/team/TeamKind.h"
#include "hud/NoticeEvents.h"
#include "ui/Functions.h"

namespace {
constexpr TeamKind DUNGEON{.places = 3,
						   .closesRanks = true,
						   .choosesBarrier = true,
						   .offer = TownOffer::TeamDungeonInvite,
						   .offerChanged = ON_TEAM_DUNGEON_INVITATION_STATUS},
	THREE{.anyChangeIsLeaving = false,
		  .asksAtOnce = false,
		  .offer = TownOffer::Team3v3Invite,
		  .offerChanged = ON_TEAM_3V3_INVITATION_STATUS},
	ABYSS{.places = 2,
		  .invitedInTeam = true,
		  .closesOnceOut = true,
		  .offer = TownOffer::AbyssInvite,
		  .offerChanged = ON_ABYSS_INVITE_RECEIVED};
}

const TeamKind &teamKind(TeamSysType::Value type)
{
	return type == TeamSysType::team_dungeon ? DUNGEON : type == TeamSysType::team_3v3 ? THREE : ABYSS;
}
