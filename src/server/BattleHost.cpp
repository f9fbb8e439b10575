#include "server/BattleHost.h"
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

BattleHost::BattleHost(const Launch &launch)
{
	the<Files>().setWritable(launch.data);
	the<Files>().setSearchPaths(launch.resources);
	the<GameCfg>().serverMode = true;
	the<ServerSocket>().send_socket_data = launch.send;
	the<SweerController>().listen();
	the<SweerController>().sendToHost = [](const SCMD13023 &error) { the<ServerSocket>().sendScmd(error); };
	the<Errors>().report = [](const std::string &message) { the<Log>().reportError("uncaught error: " + message); };
	the<GameRandom>().seed(the<WallClock>().now());
	the<GameCfg>().load();
	the<MultiLang>().load();
	the<GameCfg>().loadConfigFiles({}, {});
	the<ServerLogic>().init();
	if(outside)
		outside->makeCurrent();
}

void BattleHost::within(const std::function<void()> &call)
{
	run.makeCurrent();
	trapped(call);
	if(outside)
		outside->makeCurrent();
}

void BattleHost::receive(const std::vector<HostRecord> &records)
{
	within([&] { the<ServerSocket>().handleSocketData(records); });
}

void BattleHost::tick(double dt)
{
	within([&] {
		the<GameClock>().tick(dt);
		the<Theatre>().tick(dt);
		the<ServerLogic>().update(dt);
	});
}
