#pragma once
#include "engine/Runtime.h"
#include "gameserver/GameServer.h"

// Gives the current run a network in memory with a game server. The server answers on later frames, like a real one.
std::shared_ptr<GameServer> startGameServer();
// From now on the current run's client enters the town whenever it connects, with its first role or a new one.
void logInWhenConnected(const std::string &account, const std::string &newRole);
