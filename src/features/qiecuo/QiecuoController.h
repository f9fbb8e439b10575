#pragma once
#include "features/duel/Duel.h"
#include "net/messages/pt_23.h"

// Friendly duels: a player invites another, and when that one accepts the server lets them fight.
class QiecuoController {
public:
	void start();

	void requestQiecuo(ObjId player);
	void response_qiecuo(bool accepts, ObjId inviter);

private:
	void hearInvitations();

	// The opponent in the last duel; kept, since the player may enter its scene again.
	std::optional<SCMD23703> opponent;
	DuelTime time;
};
