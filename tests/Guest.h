#pragma once
#include "GameTest.h"
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Tcp.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "gameserver/InMemory.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/UIMgr.h"

// Another player on the test's server, with a separate client:
//
//	Guest friendly(server(), "阿二", files.path("guest"));
//	friendly.runAsGuest([] { the<MultiCopyController>().joinRoom(7); });
//
// This client has its own clock. Whenever the test calls its own `tick`, it also has to call the guest's.
class Guest {
public:
	Guest(GameServer &server, const std::string &name, const std::string &data)
		: id(server.createRole(name, name, Career::eSword, 1)->id)
	{
		Launch launch{.package = SOURCE_ROOT,
					  .data = data,
					  .settings = {{"traffic_key_suffix", "123456789012"}, {"tutorial", "false"}}};
		launch.prepare = [this, &network = the<Tcp>(), now = the<WallClock>().now()] {
			run = Runtime::current();
			run->provide<Tcp>(std::shared_ptr<Tcp>(&network, [](Tcp *) {}));
			the<WallClock>().setTime(now);
			the<Log>().onConsoleLine = [](const std::string &) {};
		};
		Runtime &testRuntime = *Runtime::current();
		client = std::make_unique<Client>(std::move(launch));
		the<GameCfg>().loadAllTablesAtOnce();
		the<GameMgr>().gotoLoginScene();
		the<RoleController>().setRoleID(id);
		logInWhenConnected(name, name);
		the<GameSocket>().connect();
		testRuntime.makeCurrent();
	}

	template <class Call>
	auto runAsGuest(Call callback) // inside the callback, `the<...>()` returns this client's objects
	{
		struct RuntimeRestorer {
			Runtime &previous = *Runtime::current();
			~RuntimeRestorer() { previous.makeCurrent(); }
		} restorer;
		run->makeCurrent();
		return callback();
	}
	void tick(double seconds)
	{
		runAsGuest([&] {
			the<WallClock>().advance(seconds);
			client->tick(seconds);
		});
	}
	bool hasArrived(bool inTown)
	{
		return runAsGuest([=] {
			return the<SceneEntry>().isEnterSceneCompleted() && the<Game>().isTown() == inTown &&
				   the<Game>().getMainRole();
		});
	}

	const ObjId id;

private:
	Runtime *run = nullptr;
	std::unique_ptr<Client> client;
};
