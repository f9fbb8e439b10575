#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_24.h"
#include <map>

// Invitations to one kind of team. Each inviter gets through once a minute. One invitation can wait in town.
class Invitations {
public:
	bool take(ObjId inviter); // false within a minute of the inviter's last one

	using Gone = std::function<void()>;
	void wait(const SCMD24023 &invitation, Gone forgotten); // replaces the previous one
	void clear();
	const std::optional<SCMD24023> &waiting() const { return last; }

private:
	std::map<ObjId, double> taken; // time of each inviter's last invitation, on the game clock
	std::optional<SCMD24023> last;
	Timer patience;
};
