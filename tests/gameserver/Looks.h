#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"

// Changes a visible attribute of a player, such as the mount. The player gets the new value as a changed attribute of
// the role. The player and everyone nearby also get a News message with the player's id and the new value.
template <ServerMessage News> void changeLook(Player &player, int attribute, int DATA_GEN_ATTR::*field, int value)
{
	player.role.ga.*field = value;
	player.push(HeroAttributesChanged{{{uint8_t(attribute), value}}});
	for(const auto &other : player.server.onlinePlayers())
		if(other.get() == &player || (other->scene == player.scene && !other->hidesOthers))
			other->push(News{player.id, value});
}
