#include "features/login/LoginController.h"
#include "app/GameMgr.h"
#include "app/Operations.h"
#include "app/PlatformSdk.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SettingManager.h"
#include "engine/Http.h"
#include "features/login/ChooseRoleUI.h"
#include "features/login/ChooseServerUI.h"
#include "features/login/LoginEvents.h"
#include "features/login/LoginUI.h"
#include "features/login/PersistentAlert.h"
#include "features/role/RoleController.h"
#include "features/system/SweerController.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
constexpr const char *getPhaseName(LoginPhase phase)
{
	// In the order of LoginPhase.
	constexpr const char *NAMES[] = {"Idle",	 "Connecting", "LoggingIn", "Refused", "ListingRoles", "Choosing",
									 "Creating", "Entering",   "Playing",	"Lost",	   "ConnectFailed"};
	static_assert(std::size(NAMES) == static_cast<size_t>(LoginPhase::ConnectFailed) + 1);
	return NAMES[static_cast<int>(phase)];
}
}

void LoginController::start()
{
	auto &socket = the<GameSocket>();
	socket.on<LoggedIn>([this](const LoggedIn &reply) { onLogin(reply); });
	socket.on<AccountHeroes>([this](const AccountHeroes &reply) { onRoleList(reply); });
	socket.on<HeroCreated>([this](const HeroCreated &reply) { onRoleCreated(reply); });
	socket.on<HeartbeatAnswered>([] {}); // the heartbeat's reply has no content
	socket.on<GameRestartForced>([this](const GameRestartForced &message) { onGameResetByServer(message); });

	the<EventDispatcher>().addListener("ON_ROLE_INFO", [this] { onGameEntered(); });
	sceneSubscription = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) {
		// Ignore scenes that come before the role's record, which creates the game layer.
		hasScene = the<Game>().getGameLayer();
	});
}

void LoginController::setPhase(LoginPhase newPhase)
{
	cclog("login: %s -> %s", getPhaseName(the<Session>().phase), getPhaseName(newPhase));
	the<Session>().phase = newPhase;
}

// ---------------------------------------------------------------- account and server

void LoginController::set_login_account(const std::string &account, const std::string &token)
{
	the<Session>().account = account;
	the<Session>().token = token;
	the<RoleController>().set_account_name(account);
}

void LoginController::set_login_sn(int sn)
{
	the<Session>().sn = sn;
	the<PlatformSdk>().set_server_id(sn);
}

std::optional<int> LoginController::get_login_sn() const
{
	return the<Session>().sn;
}

std::string LoginController::get_encrypt_key() const
{
	const std::string &suffix = the<GameCfg>().traffic_key_suffix;
	if(suffix.empty())
		ccerr("platform.ini lacks traffic_key_suffix: the game server won't understand this client");
	return suffix;
}

const std::vector<DATA_ROLE10001> &LoginController::getRoleList() const
{
	return the<Session>().roles;
}

// ---------------------------------------------------------------- login

void LoginController::platformLogin()
{
	auto &socket = the<GameSocket>();
	socket.addConnectedListener([this] { onConnected(); });
	socket.addDisconnectedListener([this] { callAfterSceneEntry([this] { onDisconnected(); }); });
	socket.addConnectFailureListener([this] {
		const auto &cfg = the<GameCfg>();
		const std::string details = fillPlaceholders("host=%s, port=%d", {cfg.host, cfg.port});
		the<SweerController>().curl_report_diagnostic_log("socket_connect_fail", details);
		callAfterSceneEntry([this] { onConnectFailure(); });
	});
	connect();
}

void LoginController::connect()
{
	stopReplyTimeout();
	stopWatchingConnection();
	hasEnteringTimedOut = false;
	setPhase(LoginPhase::Connecting);
	the<GameSocket>().connect();
}

void LoginController::onConnected()
{
	setPhase(LoginPhase::LoggingIn);
	const auto &cfg = the<GameCfg>();
	auto &socket = the<GameSocket>();
	socket.send(LogIn{.sn = static_cast<int16_t>(the<Session>().sn.value_or(1)),
					  .account = the<Session>().account,
					  .pass = the<Session>().token,
					  .platform = cfg.platform,
					  .channel = cfg.channel});
	socket.init_rc4_state(the<Session>().account + get_encrypt_key()); // all further messages are encrypted
	startReplyTimeout();
}

void LoginController::onLogin(const LoggedIn &reply)
{
	if(the<Session>().phase != LoginPhase::LoggingIn)
		return;
	stopReplyTimeout();
	const bool isRefused = reply.ret != 0;
	the<Session>().isDisconnectExpected = isRefused;
	if(isRefused)
		return showLoginRefusal(reply);

	// A role that was chosen on an earlier connection enters the game without being chosen again.
	const ObjId chosenRole = the<RoleController>().getRoleID();
	if(chosenRole && !the<Session>().mustCheckRole)
		enterGame(chosenRole);
	else
		queryRoleList();
}

void LoginController::showLoginRefusal(const LoggedIn &reply)
{
	setPhase(LoginPhase::Refused);
	const LoginUI *screen = LoginUI::current();
	if(screen && screen->isOnStage()) {
		reportResult(reply); // the player can press the button again
		return;
	}

	std::string reason = text("login.scmd_10000_ret_" + std::to_string(reply.ret));
	if(reason.empty())
		reason = text("common.unknownmsg");
	the<PersistentAlert>().show(text("login.connect_failure_title"), reason, [] { the<GameMgr>().reset(); });
}

void LoginController::queryRoleList()
{
	setPhase(LoginPhase::ListingRoles);
	the<GameSocket>().send(RequestAccountHeroes{});
	startReplyTimeout();
}

void LoginController::onRoleList(const AccountHeroes &reply)
{
	if(the<Session>().phase != LoginPhase::ListingRoles)
		return;
	stopReplyTimeout();
	if(the<Session>().mustCheckRole) {
		the<Session>().mustCheckRole = false;
		return reenterWithSameRole(reply.roles);
	}

	the<UIMgr>().closeAllDlg(); // the choice of a server, or the daily notice
	if(!reply.roles.empty()) {
		the<Session>().roles = reply.roles;
		setPhase(LoginPhase::Choosing);
		the<GameMgr>().gotoCharacterSelectScene();
	} else {
		setPhase(LoginPhase::Creating);
		the<GameMgr>().gotoCreationScene();
	}
	the<ScreenLock>().unlockScreen(); // locked by the login screen, which stays dark while it fades out
	if(LoginUI *screen = LoginUI::current())
		screen->destroy();
	the<PlatformSdk>().enterGameDone();
}

// Returns to the running game, unless the role was deleted.
void LoginController::reenterWithSameRole(const std::vector<DATA_ROLE10001> &roles)
{
	const ObjId role = the<RoleController>().getRoleID();
	if(std::ranges::find(roles, role, &DATA_ROLE10001::player_id) != roles.end())
		return enterGame(role);
	the<Session>().isDisconnectExpected = true;
	the<PersistentAlert>().show(text("login.connect_failure_title"), text("login.role_deleted"),
								[] { the<GameMgr>().reset(); });
}

void LoginController::createRole(int career, int gender, const std::string &name)
{
	setPhase(LoginPhase::Creating);
	the<Session>().createdName = name;
	the<GameSocket>().send(CreateHero{static_cast<uint8_t>(career), static_cast<uint8_t>(gender), name});
	if(!mLoginTimeoutEntry.isRunning()) // pressing the button again must not extend the timeout
		startReplyTimeout();
}

void LoginController::onRoleCreated(const HeroCreated &reply)
{
	if(the<Session>().phase != LoginPhase::Creating)
		return;
	stopReplyTimeout();
	ChooseServerUI::closeDlg();
	if(reply.ret != 0) {
		the<ScreenLock>().unlockScreen();
		reportResult(reply);
		the<Event>().Trigger(ON_ROLE_REFUSED);
		return;
	}

	gameLogin(reply.playerid);
	the<RoleController>().log_event(LogEventType::eRoleCreated, true);
	auto &sdk = the<PlatformSdk>();
	sdk.set_role_id(std::to_string(reply.playerid.value()));
	sdk.set_role_name(the<Session>().createdName);
	sdk.notifyRoleCreated();
}

void LoginController::gameLogin(ObjId playerId)
{
	auto &role = the<RoleController>();
	const ObjId previousId = role.getRoleID();
	role.setRoleID(playerId);

	// Another role needs a new connection: on this one, a busy server might still enter the game with the earlier role.
	// onLogin() then enters the game with the new role.
	const bool hasChangedRole = previousId && previousId != playerId;
	if(hasChangedRole)
		connect();
	else
		enterGame(playerId);
}

void LoginController::enterGame(ObjId playerId)
{
	setPhase(LoginPhase::Entering);
	hasScene = false;
	auto &sdk = the<PlatformSdk>();
	const bool hidesOthers = the<SettingManager>().getSettingByKey(SETTING_KEY_HIDE_OTHERS).value_or(0) != 0;
	the<GameSocket>().send(EnterGame{.playerid = playerId,
									 .device_id = sdk.get_device_id(),
									 .jpush_registration_id = sdk.get_jpush_registration_id(),
									 .hide_others = hidesOthers});
	startReplyTimeout();
}

void LoginController::startReplyTimeout()
{
	// Lock the screen while a role enters the game. Otherwise the player could create another role in the meantime.
	if(the<RoleController>().getRoleID())
		the<ScreenLock>().showLoadingEffect(login_timeout);
	mLoginTimeoutEntry = the<Timers>().every(login_timeout, [this](double) {
		mLoginTimeoutEntry.stop();
		onReplyTimeout();
	});
}

void LoginController::stopReplyTimeout()
{
	mLoginTimeoutEntry.stop();
	the<PersistentAlert>().close();
}

// On a crowded server a reply may take minutes. So the connection stays open until the player asks for a new one.
void LoginController::onReplyTimeout()
{
	if(the<Session>().phase == LoginPhase::Entering)
		onEnteringTimeout();
	else
		offerToReconnect("", text("login.no_answer"));
}

// After the first timeout, the player can choose a role again. After the second, offer to reconnect: the connection may
// have died while the player was choosing.
void LoginController::onEnteringTimeout()
{
	the<Event>().Trigger(ON_LOGIN_TIMEOUT);
	if(ChooseRoleUI::isOpen() && !hasEnteringTimedOut) {
		hasEnteringTimedOut = true;
		return;
	}
	the<Session>().mustCheckRole = true;
	offerToReconnect("", text("login.no_answer"));
}

void LoginController::leaveServer()
{
	stopReplyTimeout();
	stopWatchingConnection();
	the<GameSocket>().disconnectSilently();
	the<RoleController>().setRoleID({});
	the<Session>().mustCheckRole = false;
	setPhase(LoginPhase::Idle);
}

// ---------------------------------------------------------------- the device

void LoginController::notifyDeviceActivation()
{
	if(mHttpDeviceActivation)
		return;
	const std::string deviceId = the<PlatformSdk>().get_device_id();
	if(deviceId.empty())
		return cclog("device id is empty");
	const std::string url = deviceActivationUrl(deviceId, the<PlatformSdk>().get_jpush_registration_id());
	if(url.empty())
		return;

	cclog("notifyDeviceActivation=>%s", url);
	mHttpDeviceActivation = true;
	const auto onAnswer = [this](const HttpAnswer &answer) {
		cclog("notifyDeviceActivation code=%d", answer.status);
		mHttpDeviceActivation = false;
	};
	the<Http>().perform({.url = url, .complete = onAnswer});
}
