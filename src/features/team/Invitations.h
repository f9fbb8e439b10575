#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_24.h"
#include <map>

// Invitations to teams of one kind: of each inviter one a minute. One may wait for the player's answer in town.
class Invitations {
public:
	bool take(ObjId inviter); // false when he has invited just before

	using Gone = std::function<void()>;
	void wait(const SCMD24023 &invitation, Gone forgotten); // in place of the one before
	void clear();
	const std::optional<SCMD24023> &waiting() const { return last; }

private:
	std::map<ObjId, double> taken; // when, on the game clock
	std::optional<SCMD24023> last;
	Timer patience;
};
