#include "gameserver/InMemory.h"
#include "config/GameCfg.h"
#include "engine/Theatre.h"
#include "gameserver/MemoryTcp.h"

std::shared_ptr<GameServer> startGameServer()
{
	auto &settings = the<GameCfg>();
	settings.host = "memory";
	settings.port = 8080;
	settings.traffic_key_suffix = "123456789012";
	auto &network = Runtime::current()->keep<Tcp>(std::make_shared<MemoryTcp>());
	const auto server = std::make_shared<GameServer>(network.listen(settings.port), settings.traffic_key_suffix);
	the<Theatre>().poll(server, [raw = server.get()] { raw->tick(); });
	return server;
}

void joinNetworkOf(Runtime &other)
{
	Runtime::current()->keep<Tcp>(static_cast<MemoryTcp &>(other.get<Tcp>()).shared_from_this());
	const auto &settings = other.get<GameCfg>();
	the<GameCfg>().host = settings.host;
	the<GameCfg>().port = settings.port;
	the<GameCfg>().traffic_key_suffix = settings.traffic_key_suffix;
}
