/*
 * Enforces a waiting time between the invitations of one player, and holds a pending invitation
 * together with the timer that ends it.
 */
#include "features/team/Invitations.h"
#include "core/GameClock.h"
#include "engine/Runtime.h"

namespace {
constexpr double SECONDS_BETWEEN_INVITATIONS = 60; // by the same player
constexpr double SECONDS_UNTIL_EXPIRY = 600; // of a pending invitation
}

bool Invitations::tryRegisterInvitationFrom(ObjId inviterId)
{
	const double now = the<GameClock>().timeSinceAppStart();
	const auto lastTime = lastInvitationTimes.find(inviterId);
	// A refused attempt leaves the stored time alone: after an invitation at 100 s, one at 159 s
	// fails and one at 160 s succeeds.
	if(lastTime != lastInvitationTimes.end() && now < lastTime->second + SECONDS_BETWEEN_INVITATIONS)
		return false;
	lastInvitationTimes[inviterId] = now;
	return true;
}

void Invitations::storePendingInvitation(const TeamInvitation &invitation, ExpiryCallback onExpired)
{
	pendingInvitation = invitation;
	// The timer would repeat, but its first run stops it through removePendingInvitation().
	expiryTimer = the<Timers>().every(SECONDS_UNTIL_EXPIRY, [this, onExpired = std::move(onExpired)](double) {
		const auto callback = onExpired; // a copy, since removePendingInvitation() destroys the timer's callback
		removePendingInvitation();
		callback();
	});
}

void Invitations::removePendingInvitation()
{
	pendingInvitation.reset();
	expiryTimer.stop();
}
