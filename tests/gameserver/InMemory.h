#pragma once
#include "engine/Runtime.h"
#include "gameserver/GameServer.h"

// Puts a network in memory with a game server on it into the current run. It answers on later frames, as a real one
// does.
std::shared_ptr<GameServer> startGameServer();
// A further client: the current run uses the network and the server settings of another one.
void joinNetworkOf(Runtime &other);
