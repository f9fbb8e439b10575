#include "features/team3v3/Team3v3InviteUI.h"
#include "features/team3v3/Team3v3Controller.h"

// Subscribes here and not in initUI(), because the player may leave the team before the list of friends has arrived.
Team3v3InviteUI::Team3v3InviteUI()
{
	keepSubscription(the<Team3v3Controller>().news.connect([this](const RoomNews &news) {
		if(news.what == RoomNews::left || (news.what == RoomNews::called && isBuilt()))
			hideDlg();
	}));
}

std::vector<int> Team3v3InviteUI::onPullData()
{
	the<Team3v3Controller>().queryInvitable(0);
	return replyCommands<SCMD24021>();
}

std::array<PennantInviteUI::Cards, 2> Team3v3InviteUI::invitable() const
{
	const SCMD24021 &told = the<Team3v3Controller>().invitable();
	return {told.friends, told.guild_members};
}

void Team3v3InviteUI::invite(const std::vector<ObjId> &players)
{
	the<Team3v3Controller>().inviteFriends(0, players);
}
