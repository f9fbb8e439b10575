#include "features/team/Invitations.h"
#include "core/GameClock.h"
#include "engine/Runtime.h"

namespace {
constexpr double AGAIN_AFTER = 60, WAITS = 600; // seconds
}

bool Invitations::take(ObjId inviter)
{
	const double now = the<GameClock>().timeSinceAppStart();
	const auto before = taken.find(inviter);
	if(before != taken.end() && now < before->second + AGAIN_AFTER)
		return false;
	taken[inviter] = now;
	return true;
}

void Invitations::wait(const SCMD24023 &invitation, Gone forgotten)
{
	last = invitation;
	patience = the<Timers>().every(WAITS, [this, forgotten = std::move(forgotten)](double) {
		const auto tell = forgotten; // a copy, since clear() destroys the timer's callback
		clear();
		tell();
	});
}

void Invitations::clear()
{
	last.reset();
	patience.stop();
}
