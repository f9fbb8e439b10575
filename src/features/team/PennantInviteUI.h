#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include <array>

// Invites friends or guild members. Each player in the list has a pennant, which is unfurled when selected. Derived
// screens define who can be invited, and send the invitations.
class PennantInviteUI : public DialogUI {
public:
	void initUI() override;
	void refresh() override;

protected:
	using Cards = std::vector<DATA_FRIEND_INFO>;
	virtual std::array<Cards, 2> getInvitablePlayers() const = 0; // friends, guild members
	virtual void sendInvitations(const std::vector<ObjId> &playerIds) = 0;
	virtual const char *getNobodySelectedTextKey() const = 0;

private:
	struct Invitable : DATA_FRIEND_INFO {
		explicit Invitable(const DATA_FRIEND_INFO &player) : DATA_FRIEND_INFO(player) {}
		bool is_invited = false;
	};
	void showPlayersOfTab(int tab);
	void inviteSelected();

	std::array<std::vector<Invitable>, 2> playersByTab; // friends and guild members, in the order of the tabs
	int currentTab = 1;
	List<Invitable *> *playerList = nullptr; // points into playersByTab, so fill it again after each change there
};
