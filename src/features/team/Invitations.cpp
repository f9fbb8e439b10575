#include "features/team/Invitations.h"
#include "core/GameClock.h"
#include "engine/Runtime.h"

namespace {
// AGAIN_AFTER: seconds until the same player can invite again. WAITS: seconds until a waiting invitation expires.
constexpr double AGAIN_AFTER = 60, WAITS = 600;
}

bool Invitations::tryRegisterInvitationFrom(ObjId inviterId)
{
	const double now = the<GameClock>().timeSinceAppStart();
	const auto before = lastInvitationTimes.find(inviterId);
	if(before != lastInvitationTimes.end() && now < before->second + AGAIN_AFTER)
		return false;
	lastInvitationTimes[inviterId] = now;
	return true;
}

void Invitations::storePendingInvitation(const SCMD24023 &invitation, ExpiryCallback onExpired)
{
	waitingInvitation = invitation;
	expiryTimer = the<Timers>().every(WAITS, [this, onExpired = std::move(onExpired)](double) {
		const auto tell = onExpired; // a copy, since removePendingInvitation() destroys the timer's callback
		removePendingInvitation();
		tell();
	});
}

void Invitations::removePendingInvitation()
{
	waitingInvitation.reset();
	expiryTimer.stop();
}
