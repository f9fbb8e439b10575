#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_24.h"
#include <map>

// Invitations to one kind of team. Of several invitations by the same player within a minute, only the first one
// counts. The latest invitation can be kept until the player answers it.
class Invitations {
public:
	// Returns false if the invitation comes too soon after the inviter's last one.
	bool tryRegisterInvitationFrom(ObjId inviterId);

	using ExpiryCallback = std::function<void()>;
	// Replaces the previous invitation.
	void storePendingInvitation(const TeamInvitation &invitation, ExpiryCallback onExpired);
	void removePendingInvitation();
	const std::optional<TeamInvitation> &getPendingInvitation() const { return pendingInvitation; }

private:
	std::map<ObjId, double> lastInvitationTimes; // time of each inviter's last invitation, on the game clock
	std::optional<TeamInvitation> pendingInvitation;
	Timer expiryTimer;
};
