/*
 * Keeps a battle in a Runtime of its own and makes that one current only while a call from outside
 * runs. The constructor sets paths, modes and callbacks before it loads the configuration and,
 * last, starts ServerLogic. From then on messages and ticks take the same way through
 * runInHostRuntime, so that the<...>() finds the host's objects in both.
 */
#include "server/BattleHost.h"
#include "config/ConfParser.h"
#include "config/GameCfg.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "core/WallClock.h"
#include "engine/Errors.h"
#include "engine/Files.h"
#include "engine/Theatre.h"
#include "features/system/SweerController.h"
#include "net/messages/pt_13.h"
#include "server/ServerLogic.h"

namespace {
// Makes the caller's Runtime the current one again at the end of a scope.
class Outside {
public:
	~Outside()
	{
		if(run)
			run->makeCurrent();
	}

private:
	Runtime *const run = Runtime::current();
};
}

BattleHost::BattleHost(const Launch &launch)
{
	// Has to come before the new Runtime, since it remembers the Runtime that is current at this
	// point.
	const Outside outside;
	run = std::make_unique<Runtime>();

	the<Files>().setWritableFolder(launch.data);
	the<Files>().setSearchPaths(launch.resources);
	the<GameCfg>().serverMode = true;
	the<ConfDialect>().used = ConfParser::Dialect::battleServer;
	the<Log>().debugBuild = true;
	the<Log>().onConsoleLine = launch.log;

	the<ServerSocket>().send_socket_data = launch.send;
	the<SweerController>().subscribeToErrors();
	the<SweerController>().sendToHost = [](const BattleHostError &error) { the<ServerSocket>().sendScmd(error); };
	the<Errors>().onError = [](const std::string &message) {
		ccerr("uncaught error: %s\n%s", message, exceptionStackTrace());
	};

	the<GameRandom>().seed(the<WallClock>().now());
	the<GameCfg>().load();
	the<MultiLang>().load();
	the<GameCfg>().loadAllTablesAtOnce();
	the<ServerLogic>().init();
}

BattleHost::~BattleHost()
{
	Runtime *const outside = Runtime::current();
	// If the host's own Runtime is current, it must not be restored, because the next line
	// destroys it.
	const bool isOutside = outside && outside != run.get();
	run = nullptr; // this changes the current Runtime, so the caller's is restored below
	if(isOutside)
		outside->makeCurrent();
}

void BattleHost::runInHostRuntime(const std::function<void()> &callback)
{
	const Outside outside;
	run->makeCurrent();
	callSafely(callback);
}

void BattleHost::handleMessages(const std::vector<HostRecord> &records)
{
	runInHostRuntime([&] { the<ServerSocket>().handleSocketData(records); });
}

void BattleHost::tick(double dt)
{
	runInHostRuntime([&] {
		// The clock goes first, so that code reading it in this frame gets the new time.
		the<GameClock>().tick(dt);
		the<Theatre>().tick(dt);
		the<ServerLogic>().update(dt);
	});
}
