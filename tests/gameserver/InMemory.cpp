#include "gameserver/InMemory.h"
#include "config/GameCfg.h"
#include "engine/Theatre.h"
#include "gameserver/MemoryTcp.h"

namespace {
constexpr int PORT = 8080; // as in the settings without a file
}

std::shared_ptr<GameServer> startGameServer()
{
	Runtime &run = *Runtime::current();
	auto &settings = run.get<GameCfg>();
	settings.host = "127.0.0.1";
	settings.port = PORT;
	settings.traffic_key_suffix = "123456789012";
	auto &network = run.keep<Tcp>(std::make_shared<MemoryTcp>());
	// The settings may be loaded again later.
	const auto keySuffix = [&run] { return run.get<GameCfg>().traffic_key_suffix; };
	const auto server = std::make_shared<GameServer>(network.listen(PORT), keySuffix);
	run.get<Theatre>().poll(server, [raw = server.get()] { raw->tick(); });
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
