/*
 * Runs a game server and its client in one process. startGameServer installs the network in memory
 * and ticks the server with the Theatre; logInWhenConnected registers the client's replies, from
 * LogIn over the list of heroes to EnterGame, with CreateHero in between if the list is empty.
 */
#include "gameserver/InMemory.h"
#include "config/GameCfg.h"
#include "engine/Theatre.h"
#include "gameserver/MemoryTcp.h"
#include "net/GameSocket.h"
#include "net/messages/pt_10.h"

std::shared_ptr<GameServer> startGameServer()
{
	Runtime &runtime = *Runtime::current();
	auto &settings = runtime.get<GameCfg>();
	settings.traffic_key_suffix = "123456789012";

	// Must come before listen(), which opens the server's port on this network.
	auto &network = runtime.provide<Tcp>(std::make_shared<MemoryTcp>());
	// The settings may be loaded again later, so always read the current value.
	const auto keySuffix = [] { return the<GameCfg>().traffic_key_suffix; };
	const auto server = std::make_shared<GameServer>(network.listen(settings.port), keySuffix);
	runtime.get<Theatre>().callEveryTick(server, [raw = server.get()] { raw->tick(); });
	return server;
}

void logInWhenConnected(const std::string &account, const std::string &newRoleName)
{
	auto &socket = the<GameSocket>();
	socket.addConnectedListener([&socket, account] {
		socket.send(LogIn{.sn = 1, .account = account});
		// The key contains the account, which the server learns from LogIn, so that message goes
		// first.
		socket.init_rc4_state(account + the<GameCfg>().traffic_key_suffix);
	});
	socket.on<LoggedIn>([&socket] { socket.send(RequestAccountHeroes{}); });
	socket.on<AccountHeroes>([&socket, newRoleName](const AccountHeroes &list) {
		if(list.roles.empty())
			socket.send(CreateHero{.career = 1, .gender = 2, .name = newRoleName});
		else
			socket.send(EnterGame{.playerid = list.roles[0].player_id});
	});
	socket.on<HeroCreated>([&socket](const HeroCreated &reply) { socket.send(EnterGame{.playerid = reply.playerid}); });
}
