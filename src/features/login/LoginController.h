#pragma once
#include "engine/Signal.h"
#include "engine/Timers.h"
#include "features/login/Session.h"

// The way from an account to the running game, and the care for the connection afterwards. The screens hand over the
// account, the server and the role; where the way stands is the<Session>().phase. A lost player comes back with one
// tap, to where he was.
class LoginController {
public:
	static constexpr double login_timeout = 15; // seconds for an answer

	void start();

	void set_login_account(const std::string &account, const std::string &token);
	void set_login_sn(int sn); // of the chosen server
	std::optional<int> get_login_sn() const;
	std::string get_encrypt_key() const; // the build's half of the key that enciphers the traffic

	void platformLogin(); // connects and logs in
	void queryRoleList();
	void createRole(int career, int gender, const std::string &name);
	void gameLogin(ObjId playerId); // enters the game with that role
	void leaveServer(); // back to the login screen
	const std::vector<DATA_ROLE10001> &getRoleList() const;

	void sendHeartbeat();
	void checkServerHeartBeat();
	void notifyDeviceActivation(); // tells the operations server that this device runs the game

	// Without his answer the player can't go on, so it is asked again when another alert has taken its place. What is
	// asked later takes the place of what was asked before. To close it is to answer, unless `closed` says otherwise.
	void insist(const std::string &title, const std::string &content, std::function<void()> answered,
				std::function<void()> closed = {});

private:
	void connect();
	void onConnected();
	void onDisconnected();
	void onConnectFailure();
	void onLogin(const SCMD10000 &answer);
	void onRoleList(const SCMD10001 &answer);
	void comeBack(const std::vector<DATA_ROLE10001> &roles);
	void onRoleCreated(const SCMD10002 &answer);
	void onForcedReset(const SCMD10008 &news);
	void startPlaying();

	void go(LoginPhase to);
	void awaitAnswer();
	void answered(); // and what he was asked meanwhile is settled
	void noAnswer();
	void refuse(const SCMD10000 &answer);
	void offerToReconnect(const std::string &title, const std::string &content);
	void reconnect();
	void afterSceneEntry(std::function<void()> call);

	Timer heartbeat, watchdog, mLoginTimeoutEntry, insisting;
	Subscription entry;
	bool placed = false; // the server has said where he is, since he came in with his role
	bool triedAgain = false; // to enter with a role, on this line, after nobody had answered
	bool mHttpDeviceActivation = false; // under way
};
