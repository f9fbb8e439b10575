#include "features/team3v3/Team3v3InviteUI.h"
#include "features/team3v3/Team3v3Controller.h"

// initUI() is only called when the list of friends has arrived. The player may leave the team before that, so subscribe
// here.
Team3v3InviteUI::Team3v3InviteUI()
{
	keepSubscription(the<Team3v3Controller>().roomEvents.connect([this](const RoomEvent &event) {
		const bool hasSentInvitations = event.what == RoomEvent::invitationsSent && isBuilt();
		if(event.what == RoomEvent::left || hasSentInvitations)
			hideDlg();
	}));
}

std::vector<int> Team3v3InviteUI::onPullData()
{
	the<Team3v3Controller>().requestInvitablePlayers(Team3v3Controller::NO_BARRIER);
	return replyCommandNumbers<InvitableTeammates>();
}

std::array<PennantInviteUI::Cards, 2> Team3v3InviteUI::getInvitablePlayers() const
{
	const InvitableTeammates &players = the<Team3v3Controller>().getInvitablePlayers();
	return {players.friends, players.guild_members};
}

void Team3v3InviteUI::sendInvitations(const std::vector<ObjId> &players)
{
	the<Team3v3Controller>().inviteFriends(Team3v3Controller::NO_BARRIER, players);
}
