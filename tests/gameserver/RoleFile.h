#pragma once
#include "gameserver/GameServer.h"

// The roles in a file, so that a server goes on where it died. Of what features remember it has what they keep (Kept.h).
class RoleFile {
public:
	RoleFile(GameServer &server, std::string path); // lets the server have them
	void save(); // when something has changed

private:
	GameServer &server;
	const std::string path;
	std::string saved;
};
