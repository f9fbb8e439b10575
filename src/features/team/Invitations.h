#pragma once
#include "engine/Timers.h"
#include "net/messages/pt_24.h"
#include <map>

// Invitations to one kind of team. Only one invitation a minute is accepted from the same player. The latest can wait
// in town until the player answers it.
class Invitations {
public:
	bool take(ObjId inviter); // false if this inviter's last invitation was accepted less than a minute ago

	using Gone = std::function<void()>;
	void wait(const SCMD24023 &invitation, Gone forgotten); // replaces the previous invitation
	void clear();
	const std::optional<SCMD24023> &waiting() const { return last; }

private:
	std::map<ObjId, double> taken; // time of each inviter's last invitation, on the game clock
	std::optional<SCMD24023> last;
	Timer patience;
};
