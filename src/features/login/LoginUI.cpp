/*
 * Runs the login screen, from getting an account to handing it to LoginController. An account
 * comes from the store's login event or from the text field, and check_login_info then fetches the
 * server list for it. Each accepted list triggers CHOOSE_SERVER_INFO_CHANGED with its default
 * server, and onServerChosen passes that server's number, host and port on, so a server is set
 * before the player picks one. Both menu handlers read the account field first, then validate, and
 * then give account and token to the controller.
 */
#include "features/login/LoginUI.h"
#include "app/PlatformSdk.h"
#include "app/update/UpdateController.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "core/Texts.h"
#include "core/WallClock.h"
#include "engine/Http.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"
#include "features/login/ChooseServerUI.h"
#include "features/login/LoginController.h"
#include "features/login/LoginEvents.h"
#include "features/login/ScreenKeys.h"
#include "features/role/RoleController.h"
#include "features/system/WebNoticeUI.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/NodeTools.h"
#include "ui/ScreenLock.h"

namespace {
// A weak pointer, so this record doesn't keep a closed screen alive; current() then returns null.
struct CurrentScreen {
	std::weak_ptr<Node> screen;
};

// On platform "abc" the store account "42" becomes "abc_42", so equal account names from two
// platforms stay distinct. On "test_platform" it stays "42".
std::string addPlatformPrefix(const std::string &storeAccount)
{
	const std::string &platform = the<GameCfg>().platform;
	return platform == "test_platform" ? storeAccount : platform + "_" + storeAccount;
}
}

LoginUI::LoginUI()
{
	const auto &cfg = the<GameCfg>();
	setSize(the<Theatre>().visibleSize());
	layout = Layout::load("ui/login", {{"menuItemLogin", [this](int, Node &) { menuItemLogin(); }},
									   {"menuItemSelectServer", [this](int, Node &) { menuItemSelectServer(); }}});
	add(layout->root());

	constexpr float MARGIN = 24;
	auto &frame = layout->node("sprAccount");
	// The field is narrower than its frame by MARGIN in total: a frame 300 wide gets a field 276
	// wide.
	const Size textSize{frame.size().width - MARGIN, frame.size().height};
	editboxAccount = &frame.addNew<EditBox>(textSize, TextStyle{.size = 20});
	editboxAccount->setPosition(frame.size().width / 2, frame.size().height / 2);
	editboxAccount->name = "editAccount";
	editboxAccount->setColors(the<LayoutStyles>().color("glow"), the<LayoutStyles>().color("dusk"));
	editboxAccount->setPlaceholder(text("login.type_account"));
	editboxAccount->setText(cfg.user);
	// The same setting decides in readAccountField whether the typed text counts, so a hidden
	// field can't override the store's account.
	editboxAccount->setVisible(cfg.edit_account_enabled);
	editboxAccount->onEvent = [this](EditBox::Event event) {
		if(event == EditBox::Event::returned)
			menuItemLogin();
	};

	// The setting is a list separated by spaces, and only whole entries match: "a b" hides the
	// logo on platforms "a" and "b", but not on "ab".
	const auto platformsWithoutLogo = split(cfg.hide_logo_platforms, " ");
	const bool hasLogo = std::ranges::find(platformsWithoutLogo, cfg.platform) == platformsWithoutLogo.end();
	// The layout may have no logo.
	if(Node *logo = layout->find("logo"))
		logo->setVisible(hasLogo);
	resizeStage();
}

void LoginUI::onEnterStage()
{
	// This can't be done in the constructor: weak_from_this() gives an empty pointer until a
	// shared_ptr owns the screen.
	the<CurrentScreen>().screen = weak_from_this();
	auto &events = the<Event>();
	// Drops the handlers of an earlier entry; otherwise each event would be handled twice after
	// the screen enters the stage again.
	subscriptions.clear();
	subscriptions.push_back(
		events.Register(PLATFORM_SDK_ENTER_GAME_SUCCESS, [this](const StoreAccount &user) { onStoreLogin(user); }));
	subscriptions.push_back(events.Register(PLATFORM_SDK_ENTER_GAME_FAILED, [this] { onStoreLoginFailed(); }));
	subscriptions.push_back(events.Register(PLATFORM_SDK_LOGOUT, [this] {
		// With an empty account, validateAccount refuses to go on, and the next store login counts
		// as a new account even if it is the same one.
		account_id.clear();
		layout->node<Label>("ttfAccount").setText("");
		ChooseServerUI::closeDlg(); // this dialog would log in with the account that has just logged out
	}));
	subscriptions.push_back(
		events.Register(CHOOSE_SERVER_INFO_CHANGED, [this](const ServerRecord &server) { onServerChosen(server); }));
	subscriptions.push_back(subscribeToKeys(*this, {{"return", [this] { menuItemLogin(); }}}));

	constexpr double STORE_LOGIN_DELAY = 0.6; // seconds before the store's own login opens
	the<Scheduler>().delayCall(whileAlive(*this, [] { the<PlatformSdk>().enterGame(); }), STORE_LOGIN_DELAY);
	the<UpdateController>().start_silent_update();
	if(editboxAccount->visible())
		editboxAccount->focus(); // the player can type at once
}

// The cast relies on onEnterStage being the one place that sets the pointer. The result doesn't
// own the screen, so use it at once and don't keep it.
LoginUI *LoginUI::current()
{
	return static_cast<LoginUI *>(the<CurrentScreen>().screen.lock().get());
}

void LoginUI::refresh_login_info()
{
	if(LoginUI *screen = current())
		screen->check_login_info();
}

void LoginUI::resizeStage()
{
	scaleBlocksToScreen(*layout->root());
}

// ---------------------------------------------------------------- the store's account

void LoginUI::onStoreLogin(const StoreAccount &user)
{
	// The list was requested for one account. Without it, menuItemSelectServer has to fetch a new
	// one.
	login_info.reset();
	the<PlatformSdk>().query_anti_addiction_state(user.account);
	// Must be read before account_id is overwritten, for the comparison below.
	const std::string previousId = account_id;
	account_id = addPlatformPrefix(user.account);
	token = user.token;
	layout->node<Label>("ttfAccount").setText(user.nickname);
	if(ChooseServerUI::getInstance()) // its login button uses the account that was set last
		the<LoginController>().set_login_account(account_id, token);
	// The store reported the same account again: no second welcome and no request now. The list is
	// fetched when the player opens the server choice.
	if(account_id == previousId)
		return;

	the<PlatformSdk>().showWelcome();
	check_login_info([this] { showWebNotice(); });
}

void LoginUI::onStoreLoginFailed()
{
	showAlert(AlertOK{.content = text("login.platform_sdk_enter_game_fail"),
					  .okCallback = [] { the<PlatformSdk>().enterGame(); }});
}

bool LoginUI::validateAccount()
{
	if(!account_id.empty())
		return true;
	showFailMsg(text("login.account_name_empty"));
	// Let the player type at once. The delay is needed because the current key or tap takes the focus away.
	if(editboxAccount->visible())
		the<Scheduler>().delayCall(whileAlive(*this, [this] { editboxAccount->focus(); }), 0);
	the<PlatformSdk>().enterGame();
	return false;
}

void LoginUI::readAccountField()
{
	// Typed text replaces the store's account and gets no platform prefix. With the field
	// disabled, the account from onStoreLogin stays.
	if(the<GameCfg>().edit_account_enabled)
		account_id = editboxAccount->text();
	// Done before validateAccount, so an entry of spaces alone counts as empty and is refused.
	account_id = trim(account_id);
}

// ---------------------------------------------------------------- the server

void LoginUI::check_login_info(std::function<void()> callback)
{
	constexpr int TIMEOUT_SECONDS = 15;
	constexpr int64_t MAX_BYTES = 1 << 20;
	const std::string &server = the<GameCfg>().loginInfoServer;
	// Without a list server nothing is requested, and `callback` is not called.
	if(server.empty())
		return;
	the<ScreenLock>().lockScreen();

	listRequests++;
	const int thisRequest = listRequests; // the player may change the account before the reply comes
	// If request 2 starts while request 1 is open, the answer to 1 finds listRequests at 2 and is
	// dropped whole: it neither unlocks the screen nor replaces the list.
	const auto onAnswer = [=, this, callback = std::move(callback)](const HttpAnswer &answer) {
		if(thisRequest == listRequests)
			onServerList(answer, callback);
	};
	// The account can be typed freely, so characters such as & must be encoded to remain part of
	// the value.
	the<Http>().perform({.url = server + "/login_info.php?account_id=" + encodeUrlValue(account_id),
						 .timeoutSeconds = TIMEOUT_SECONDS,
						 .maxBytes = MAX_BYTES,
						 .complete = whileAlive(*this, onAnswer)});
}

void LoginUI::onServerList(const HttpAnswer &answer, const std::function<void()> &callback)
{
	// Comes before everything else, because a locked screen would block the alert below.
	the<ScreenLock>().unlockScreen();
	// An answer that can't be parsed is treated like a failed request.
	auto list = answer.status == 200 ? parseServerList(answer.body) : std::nullopt;
	if(!list) {
		// The retry carries the same callback, so the step that waited for the list still follows
		// once a list arrives.
		showAlert(AlertOK{.content = text("login.retry_get_login_info"),
						  .okCallback = whileAlive(*this, [this, callback] { check_login_info(callback); })});
		return;
	}

	login_info = std::make_shared<ServerList>(std::move(*list));
	// A copy, so the record stays valid even if a handler of the event replaces login_info.
	const ServerRecord defaultServer = login_info->getDefaultServer();
	// This screen listens too: onServerChosen has set number, host and port before the callback
	// runs. A refreshed list thus also replaces an earlier choice with the default server.
	the<Event>().Trigger(CHOOSE_SERVER_INFO_CHANGED, defaultServer);
	the<Event>().Trigger(LOGIN_INFO_CHANGED, login_info);
	if(callback)
		callback();
}

void LoginUI::onServerChosen(const ServerRecord &server)
{
	the<LoginController>().set_login_sn(server.sn);
	layout->node<Label>("ttfZoneInfo")
		.setText(fillPlaceholders("%s (%s)", {server.name, getServerStateText(server.state)}));
	the<RoleController>().setServerName(server.name);
	the<GameCfg>().host = server.host;
	the<GameCfg>().port = server.port;
	// menuItemLogin checks the state in this copy, which is as old as the list it came from.
	serverData = server;
}

void LoginUI::menuItemSelectServer()
{
	the<SoundManager>().playButtonClickEffect();
	if(the<GameCfg>().loginInfoServer.empty())
		return showFailMsg(text("common.function_not_implement"));
	readAccountField();
	if(!validateAccount())
		return;

	the<LoginController>().set_login_account(account_id, token);
	const auto openServerList = [this] {
		// Set when the dialog opens, not when the request starts, so a failed request doesn't mark
		// the account as shown.
		prev_account_id = account_id;
		ChooseServerUI::showDlg(login_info);
	};
	// If the list was last shown for "bob" and the field now says "amy", it is fetched again.
	// Before the first showing prev_account_id is empty, and a list that is already loaded is
	// used.
	const bool isOtherAccount = prev_account_id && prev_account_id != account_id;
	if(!login_info || isOtherAccount)
		check_login_info(openServerList);
	else
		openServerList();
}

// ---------------------------------------------------------------- login

void LoginUI::menuItemLogin()
{
	the<SoundManager>().playButtonClickEffect();
	readAccountField();
	if(!validateAccount())
		return;

	auto &controller = the<LoginController>();
	// Without a server list nothing has set a number, so server 1 is the fallback.
	if(!controller.get_login_sn())
		controller.set_login_sn(1);
	if(serverData && serverData->state == ServerState::eMaintain) {
		// OK fetches the list again, which brings the current state of the servers. The static
		// function looks the screen up at that moment, so it does nothing if the screen has gone.
		showAlert(AlertOK{.content = text("login.server_under_maintain"), .okCallback = [] { refresh_login_info(); }});
		return;
	}

	constexpr double MAX_LOCK_SECONDS = 5;
	the<ScreenLock>().showLoadingEffect(MAX_LOCK_SECONDS);
	// Must precede platformLogin, which starts the login with the account set last.
	controller.set_login_account(account_id, token);
	controller.platformLogin();
}

void LoginUI::showWebNotice()
{
	auto &store = the<KeyValueStore>();
	const double now = the<WallClock>().now(), lastTime = store.getInt(WEB_NOTICE_TIME);
	if(lastTime != 0 && WallClock::localTime(lastTime).tm_mday == WallClock::localTime(now).tm_mday)
		return;
	store.setInt(WEB_NOTICE_TIME, now);

	Session &session = the<Session>();
	// Within one session this flag blocks a second notice, even if the date has changed since the
	// first.
	if(session.noticeShown)
		return;
	session.noticeShown = true;
	WebNoticeUI::showDlg(the<GameCfg>().login_web_notice_url);
}
