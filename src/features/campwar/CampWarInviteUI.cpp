/*
 * Supplies the inherited invitation dialog with friends and guild members, and sends the chosen
 * ones to the controller for one vein.
 */
#include "features/campwar/CampWarInviteUI.h"
#include "features/campwar/CampWarController.h"

std::vector<int> CampWarInviteUI::onPullData()
{
	the<CampWarController>().query_invite_info();
	return replyCommandNumbers<VeinHelperCandidates>();
}

std::array<PennantInviteUI::Cards, 2> CampWarInviteUI::getInvitablePlayers() const
{
	const auto &players = the<CampWarController>().getInvitablePlayers();
	return {players.friends, players.guild_members};
}

void CampWarInviteUI::sendInvitations(const std::vector<ObjId> &players)
{
	// Without a vein, `resource` is 0 and nothing is sent.
	if(resource)
		the<CampWarController>().invite_friends(resource, players);
	hideDlg();
}
