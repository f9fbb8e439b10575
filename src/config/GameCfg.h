#pragma once
#include "engine/Timers.h"
#include <functional>
#include <map>
#include <string>

// The start-up settings, from game.ini and platform.ini, and the loading of every design table.
class GameCfg {
public:
	GameCfg();
	~GameCfg();

	// game.ini
	std::string host = "127.0.0.1";
	int port = 8080;
	bool edit_account_enabled = false; // players type their account
	std::string user; // what stands there at first
	bool showFPS = false; // frames a second, in a corner
	std::string testScene; // a developers' scene that takes the game's place; empty: none
	bool clientMode = false; // after loading straight to the game's stage, without a login
	bool skillDebug = false; // fights show whom and where a blow reaches
	bool talking_data_enabled = false; // analytics of the phone's builds
	bool crash_report_enabled = false;
	bool recharge_enabled = false; // gold is sold
	bool tutorial = true; // new players are led by the hand
	std::string simulator_mode; // empty: none
	std::string simulator_parameter;
	bool sanity_mode() const { return simulator_mode == "sanity"; }
	int sanity_times = 1; // rounds

	// platform.ini
	std::string versionServer, loginInfoServer; // tell of newer resources; list the game servers
	bool hide_game_title_loading = false; // nothing stands on the first picture
	std::string hide_logo_platforms; // codes of the publishers whose login screen shows no title, separated by blanks
	std::string platform, channel; // `clientPlatform`, `clientChannel`: whose store this build is for, and which build
	std::string purchaseNotificationURL, loginVerificationURL; // told of purchases; checks the store's accounts
	bool showUserCenterBtn = false; // in the settings
	std::string login_web_notice_url, game_web_notice_url, customer_service_url;
	std::string runtime_ver = "1.0.0"; // of the program: newer resources may need a later one
	int pf_sdk_ver = 1; // the same of the store's library
	int pkg_type = 1; // PkgType
	std::string operations_server; // of the device activation, the diagnostic log and orders; empty: none is told
	std::string analytics_app_id, crash_report_app_id; // as the two services gave them out for this build
	std::string traffic_key_suffix; // never to be logged
	std::string update_public_key; // when set, updates must be signed with its private half

	bool serverMode = false; // the client runs as the logic of a battle server
	bool runsTests() const { return !simulator_mode.empty(); }

	// Settings that replace those of the files, from the command line.
	void overrule(std::map<std::string, std::string> values) { given = std::move(values); }

	void load();

	struct Preloads { // skeletal animations that are built before the tables load
		std::function<int()> count;
		std::function<void(int place)> load; // from 1
	};
	Preloads preloads;

	// One unit a hundredth of a second, telling its progress in percent up to exactly 100; then `done`. Without
	// `progress`, and in the battle server, the simulators and the sanity runs, all at once and no more.
	void loadConfigFiles(std::function<void(double percent)> progress, std::function<void()> done);

private:
	std::map<std::string, std::string> given;
	Timer steps;
};
