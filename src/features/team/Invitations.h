#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_24.h"
#include <map>

// Invitations to one kind of team. Only one invitation a minute is accepted from the same player. The latest can wait
// in town until the player answers it.
class Invitations {
public:
	bool tryReceiveFrom(ObjId inviterId); // false if this inviter's last invitation was accepted less than a minute ago

	using ExpiryCallback = std::function<void()>;
	void storeWaiting(const SCMD24023 &invitation, ExpiryCallback onExpired); // replaces the previous invitation
	void removeWaiting();
	const std::optional<SCMD24023> &getWaiting() const { return waitingInvitation; }

private:
	std::map<ObjId, double> lastInvitationTimes; // time of each inviter's last invitation, on the game clock
	std::optional<SCMD24023> waitingInvitation;
	Timer expiryTimer;
};
