#pragma once
#include "engine/Signal.h"
#include "engine/Timers.h"
#include "features/login/Session.h"

// Handles the login, from the account to the running game. Then it watches the connection. The login screens provide
// the account, the server and the role. `the<Session>().phase` holds the current phase:
//
//	Idle -> Connecting -> LoggingIn -> ListingRoles -> Choosing or Creating -> Entering -> Playing
//
// If the server rejects the account, LoggingIn leads to Refused. A failed attempt to connect leads to ConnectFailed,
// and a lost connection to Lost, from any phase. One tap then leads to Connecting again. If the player was in the game,
// LoggingIn leads directly to Entering, and the player returns to the same place.
class LoginController {
public:
	static constexpr double login_timeout = 15; // seconds to wait for a reply

	void start();

	void set_login_account(const std::string &account, const std::string &token);
	void set_login_sn(int sn); // number of the chosen server
	std::optional<int> get_login_sn() const;
	std::string get_encrypt_key() const; // this build's part of the key that encrypts the traffic

	void platformLogin(); // connects and logs in
	void queryRoleList();
	void createRole(int career, int gender, const std::string &name);
	void gameLogin(ObjId playerId); // enters the game with this role, on a new connection if it was another one before
	void leaveServer(); // closes the connection and forgets the role
	const std::vector<DATA_ROLE10001> &getRoleList() const;

	void sendHeartbeat();
	void checkServerHeartBeat();
	void notifyDeviceActivation(); // tells the operations server that this device runs the game

private:
	void connect();
	void onConnected();
	void onLogin(const LoggedIn &reply);
	void showLoginRefusal(const LoggedIn &reply);
	void onRoleList(const AccountHeroes &reply);
	void reenterWithSameRole(const std::vector<DATA_ROLE10001> &roles);
	void onRoleCreated(const HeroCreated &reply);
	void enterGame(ObjId playerId);
	void setPhase(LoginPhase newPhase);
	void startReplyTimeout();
	void stopReplyTimeout(); // also closes the alert that opens after the timeout
	void onReplyTimeout();
	void onEnteringTimeout();

	// In Reconnect.cpp:
	void onGameEntered();
	void watchConnection();
	void stopWatchingConnection();
	void callAfterSceneEntry(std::function<void()> callback);
	void onDisconnected();
	void onConnectFailure();
	void offerToReconnect(const std::string &title, const std::string &content);
	void reconnect();
	void onGameResetByServer(const GameRestartForced &message);

	Timer mLoginTimeoutEntry; // runs while a reply is awaited
	Timer heartbeatTimer, silenceTimer, sceneTimer; // run during the game
	Subscription sceneSubscription;
	bool hasScene = false; // since the role entered the game, the server has sent a scene for the hero
	bool hasEnteringTimedOut = false; // entering the game has timed out once on this connection
	bool mHttpDeviceActivation = false; // waiting for the reply to the activation request
};
