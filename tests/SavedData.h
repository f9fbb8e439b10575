#pragma once
#include "gameserver/Kept.h"

// Saves or restores the data of a player that a feature of the test server has registered under this name.
inline void serializeKept(const std::string &keptName, Player &player, Archive &archive)
{
	Kept::forEach([&](const std::string &name, Kept::Serialize serialize) {
		if(name == keptName)
			serialize(player, archive);
	});
}
