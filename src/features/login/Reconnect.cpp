#include "app/GameMgr.h"
#include "app/update/UpdateController.h"
#include "config/Registry.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "features/login/InitialRequests.h"
#include "features/login/LoginController.h"
#include "features/login/LoginEvents.h"
#include "features/login/PersistentAlert.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "scene/SceneEntry.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

// The functions of LoginController that watch the connection during the game, and reconnect.

namespace {
// The connection counts as dead if no message arrives for the heartbeat interval plus MAX_SILENCE seconds.
constexpr double MAX_SILENCE = 30;

double getHeartbeatInterval()
{
	return the<Registry>().get("heartbeat_interval", 20.0);
}
}

// ---------------------------------------------------------------- playing

void LoginController::onGameEntered()
{
	stopReplyTimeout();
	setPhase(LoginPhase::Playing);
	watchConnection();
	sendInitialRequests();
	the<GameSocket>().setAuxiliaryParams(the<RoleController>().getRoleID(), the<Session>().token);
}

void LoginController::watchConnection()
{
	const double interval = getHeartbeatInterval();
	heartbeatTimer = the<Timers>().every(interval, [this](double) { sendHeartbeat(); });
	silenceTimer = the<Timers>().every(interval + MAX_SILENCE, [this](double) { checkServerHeartBeat(); });

	// The server sends the hero's scene next, also after a reconnect. Without a scene the player is stuck: the screen
	// stays empty, or shows an old fight that never gets a result. So drop the connection if no scene comes in time.
	sceneTimer = the<Timers>().every(login_timeout, [this](double) {
		sceneTimer.stop();
		if(!hasScene)
			the<GameSocket>().forceDisconnect();
	});
}

void LoginController::stopWatchingConnection()
{
	heartbeatTimer.stop();
	silenceTimer.stop();
	sceneTimer.stop();
}

void LoginController::sendHeartbeat()
{
	the<GameSocket>().send(SendHeartbeat{});
}

void LoginController::checkServerHeartBeat()
{
	const double silentSeconds = the<GameClock>().timeSinceAppStart() - the<GameSocket>().getLastCmdTime();
	if(silentSeconds < getHeartbeatInterval() + MAX_SILENCE)
		return cclog("the connection is alive");
	ccerr("the server has been silent for %.1f s", silentSeconds);
	the<GameSocket>().forceDisconnect();
}

// ---------------------------------------------------------------- disconnect and reconnect

// Handles a connection event after the current scene change, unless there is a new connection by then.
void LoginController::callAfterSceneEntry(std::function<void()> callback)
{
	if(the<SceneEntry>().isEnterSceneCompleted())
		return callback();
	const int connection = the<GameSocket>().connectionNumber();
	the<Scheduler>().scheduleOnce([=, this, callback = std::move(callback)] {
		if(connection == the<GameSocket>().connectionNumber())
			callAfterSceneEntry(callback);
	});
}

void LoginController::onDisconnected()
{
	setPhase(LoginPhase::Lost);
	stopWatchingConnection();
	mLoginTimeoutEntry.stop();
	if(!the<Session>().isDisconnectExpected)
		offerToReconnect(text("login.disconnect_title"), text("login.disconnect_content"));
	the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
}

void LoginController::onConnectFailure()
{
	setPhase(LoginPhase::ConnectFailed);
	offerToReconnect(text("login.connect_failure_title"), text("login.connect_failure_content"));
}

void LoginController::offerToReconnect(const std::string &title, const std::string &content)
{
	const auto checkAndReconnect = [this] {
		the<GameSocket>().disconnectSilently(); // send nothing more while the resources are checked
		the<ScreenLock>().showLoadingEffect();
		the<UpdateController>().check_version_before_connect([this] { reconnect(); });
	};
	const auto onClosed = [this, checkAndReconnect] {
		if(the<Session>().gameEntered)
			checkAndReconnect();
		else // the player stays on the login screen and can choose another server
			leaveServer();
	};
	the<PersistentAlert>().show(title, content, checkAndReconnect, onClosed);
}

void LoginController::reconnect()
{
	cclog("reconnect");
	the<UIMgr>().closeAllDlg();
	connect();
}

void LoginController::onGameResetByServer(const GameRestartForced &message)
{
	the<Session>().isDisconnectExpected = true; // an alert about the disconnect must not replace this one
	the<PersistentAlert>().show(text("login.title_forece_reset_game"), message.reason, [] { the<GameMgr>().reset(); });
}
