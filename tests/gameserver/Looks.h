#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"

// What everybody sees on a player changed. He is told it as part of his role, and he and who stands around him as news
// about a player: a message of his id and what it is now.
template <ServerMessage News> void showLook(Player &player, int attribute, int DATA_GEN_ATTR::*look, int now)
{
	player.role.ga.*look = now;
	player.push(SCMD13018{{{uint8_t(attribute), now}}});
	for(const auto &other : player.server.players())
		if(other.get() == &player || (other->scene == player.scene && !other->hidesOthers))
			other->push(News{player.id, now});
}
