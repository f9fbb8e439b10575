/*
 * Fills the general invitation screen with friends and guild members from the team's controller,
 * and hands the players selected there back to it as invitations.
 */
#pragma once
#include "features/team/PennantInviteUI.h"

// Here the leader invites players to the team.
class Team3v3InviteUI : public Screen<Team3v3InviteUI, PennantInviteUI> {
public:
	static constexpr const char *NAME = "Team3v3InviteUI";

	Team3v3InviteUI();
	std::vector<int> onPullData() override;

private:
	std::array<Cards, 2> getInvitablePlayers() const override;
	void sendInvitations(const std::vector<ObjId> &players) override;
	const char *getNobodySelectedTextKey() const override { return "3v3.remind_select_friends"; }
};
