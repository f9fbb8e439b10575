#pragma once
#include "engine/Signal.h"
#include "engine/Timers.h"
#include "features/login/Session.h"

// Handles the login, from the account to the running game. Then it watches the connection. The login screens provide
// the account, the server and the role. `the<Session>().phase` holds the current phase. After a lost connection, one
// tap brings the player back to the same place.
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
	void gameLogin(ObjId playerId); // enters the game with this role
	void leaveServer(); // closes the connection and forgets the role
	const std::vector<DATA_ROLE10001> &getRoleList() const;

	void sendHeartbeat();
	void checkServerHeartBeat();
	void notifyDeviceActivation(); // tells the operations server that this device runs the game

	// Shows an alert that the player has to answer. It opens again if another alert has replaced it. A later call of
	// this function replaces the alert of an earlier call. If the player closes the alert without an answer, the last
	// callback is called; if there is none, closing counts as the answer.
	void showAlertUntilAnswered(const std::string &title, const std::string &content, std::function<void()> onAnswered,
								std::function<void()> onClosed = {});

private:
	void connect();
	void onConnected();
	void onDisconnected();
	void onConnectFailure();
	void onLogin(const LoggedIn &reply);
	void onRoleList(const AccountHeroes &reply);
	void reenterWithSameRole(const std::vector<DATA_ROLE10001> &roles);
	void onRoleCreated(const HeroCreated &reply);
	void onGameResetByServer(const GameRestartForced &message);
	void onGameEntered();

	void setPhase(LoginPhase newPhase);
	void startReplyTimeout();
	void stopReplyTimeout(); // stops the timeout and closes an open alert of `showAlertUntilAnswered`
	void onReplyTimeout();
	void showLoginRefusal(const LoggedIn &reply);
	void offerToReconnect(const std::string &title, const std::string &content);
	void reconnect();
	void callAfterSceneEntry(std::function<void()> callback);

	Timer heartbeatTimer, silenceTimer, mLoginTimeoutEntry, alertTimer;
	Subscription sceneSubscription;
	bool hasScene = false; // since the role entered the game, the server has sent a scene for the hero
	bool hasEnteringTimedOut = false; // entering the game has timed out once on this connection
	bool mHttpDeviceActivation = false; // waiting for the reply to the activation request
};
