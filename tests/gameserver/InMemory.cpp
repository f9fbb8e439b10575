#include "gameserver/InMemory.h"
#include "config/GameCfg.h"
#include "engine/Theatre.h"
#include "gameserver/MemoryTcp.h"
#include "net/GameSocket.h"
#include "net/messages/pt_10.h"

std::shared_ptr<GameServer> startGameServer()
{
	Runtime &run = *Runtime::current();
	auto &settings = run.get<GameCfg>();
	settings.traffic_key_suffix = "123456789012";
	auto &network = run.provide<Tcp>(std::make_shared<MemoryTcp>());
	// The settings may be loaded again later, so always read the current value.
	const auto keySuffix = [] { return the<GameCfg>().traffic_key_suffix; };
	const auto server = std::make_shared<GameServer>(network.listen(settings.port), keySuffix);
	run.get<Theatre>().callEveryTick(server, [raw = server.get()] { raw->tick(); });
	return server;
}

void logInWhenConnected(const std::string &account, const std::string &newRoleName)
{
	auto &socket = the<GameSocket>();
	socket.addConnectedListener([&socket, account] {
		socket.send(CCMD10000{.sn = 1, .account = account});
		socket.init_rc4_state(account + the<GameCfg>().traffic_key_suffix);
	});
	socket.on<SCMD10000>([&socket] { socket.send(CCMD10001{}); });
	socket.on<SCMD10001>([&socket, newRoleName](const SCMD10001 &list) {
		if(list.roles.empty())
			socket.send(CCMD10002{.career = 1, .gender = 2, .name = newRoleName});
		else
			socket.send(CCMD10003{.playerid = list.roles[0].player_id});
	});
	socket.on<SCMD10002>([&socket](const SCMD10002 &made) { socket.send(CCMD10003{.playerid = made.playerid}); });
}
