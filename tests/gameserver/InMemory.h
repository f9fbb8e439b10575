#pragma once
#include "engine/Runtime.h"
#include "gameserver/GameServer.h"

// Puts a network in memory with a game server on it into the current run. It answers on later frames, as a real one
// does.
std::shared_ptr<GameServer> startGameServer();
// From now on the current run's client enters the town whenever it connects, with its first role or a new one.
void logInWhenConnected(const std::string &account, const std::string &newRole);
