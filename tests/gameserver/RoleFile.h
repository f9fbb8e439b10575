#pragma once
#include "gameserver/GameServer.h"

// The roles in a file, so that a server goes on where it died. What features remember of a player is not in it.
class RoleFile {
public:
	RoleFile(GameServer &server, std::string path); // lets the server have them
	void save(); // when something has changed

private:
	GameServer &server;
	const std::string path;
	std::string saved;
};
