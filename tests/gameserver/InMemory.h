#pragma once
#include "engine/Runtime.h"
#include "gameserver/GameServer.h"

// Gives the current Runtime a network in memory with a game server. Like a real one, it answers in later frames.
std::shared_ptr<GameServer> startGameServer();
// From now on the client enters the town whenever it connects, with its first role or a new one.
void logInWhenConnected(const std::string &account, const std::string &newRoleName);
