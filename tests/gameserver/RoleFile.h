#pragma once
#include "gameserver/GameServer.h"

// Keeps the roles in a file, so that they survive a restart of the server. It includes the data that features register
// with Kept (Kept.h).
class RoleFile {
public:
	RoleFile(GameServer &server, std::string path); // loads the roles into the server
	void save(); // writes the file if something has changed

private:
	GameServer &server;
	const std::string path;
	std::string savedText;
};
