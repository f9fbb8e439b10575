#pragma once
#include "features/duel/Duel.h"
#include "net/messages/pt_23.h"

// Friendly duels: a player invites another. If the invitation is accepted, the server starts the fight.
class QiecuoController {
public:
	void start();

	void requestQiecuo(ObjId playerId);
	void response_qiecuo(bool accepts, ObjId inviterId);

private:
	void subscribeToInvitations();

	// The opponent in the last duel. Not cleared after the duel, since the player may enter the duel's scene again.
	std::optional<FriendlyDuelStarted> lastDuel;
	DuelTime time;
};
