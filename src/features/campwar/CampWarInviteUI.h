#pragma once
#include "features/team/PennantInviteUI.h"

// Lets the player invite friends and guild members to help defend a vein.
class CampWarInviteUI : public Screen<CampWarInviteUI, PennantInviteUI> {
public:
	static constexpr const char *NAME = "CampWarInviteUI";

	explicit CampWarInviteUI(int resource = 0) : resource(resource) {}
	explicit CampWarInviteUI(const ScreenArg &arg) : CampWarInviteUI(arg.number.value_or(0)) {}

	std::vector<int> onPullData() override;

private:
	std::array<Cards, 2> getInvitablePlayers() const override;
	void sendInvitations(const std::vector<ObjId> &players) override;
	const char *getNobodySelectedTextKey() const override { return "campwar.remind_select_friends"; }

	const int resource;
};
