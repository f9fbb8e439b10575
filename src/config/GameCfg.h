#pragma once
#include "engine/Timers.h"
#include <functional>
#include <map>
#include <string>

// The start-up settings from game.ini and platform.ini. Also loads the design tables.
class GameCfg {
public:
	GameCfg();
	~GameCfg();

	// Settings in game.ini.
	std::string host = "127.0.0.1";
	int port = 8080;
	bool edit_account_enabled = false; // the login screen has an input field for the account
	std::string user; // account that the login screen suggests
	bool showFPS = false; // shows the frame rate in a corner
	std::string testScene; // name of a developer scene to show instead of the game; empty for none
	bool clientMode = false; // starts the game without a login
	bool skillDebug = false; // shows hit boxes and the reach of attacks
	bool talking_data_enabled = false; // analytics, in phone builds only
	bool crash_report_enabled = false;
	bool recharge_enabled = false; // players can buy gold
	bool tutorial = true; // new players get a tutorial
	std::string simulator_mode; // name of the battle simulation to run instead of the game; empty for none
	std::string simulator_parameter;
	bool sanity_mode() const { return simulator_mode == "sanity"; }
	int sanity_times = 1; // how often the sanity test plays each battle

	// Settings in platform.ini.
	// URLs: `versionServer` announces updates, `loginInfoServer` lists the game servers.
	std::string versionServer, loginInfoServer;
	bool hide_game_title_loading = false; // no title screen before loading
	// Values of `platform`, separated by blanks, for which the login screen shows no logo.
	std::string hide_logo_platforms;
	// The store for which this build was made, and its release channel there. Their keys in the file are
	// `clientPlatform` and `clientChannel`.
	std::string platform, channel;
	// The first URL receives purchase receipts, the second one verifies store accounts.
	std::string purchaseNotificationURL, loginVerificationURL;
	bool showUserCenterBtn = false; // shows the store's account button in the settings dialog
	std::string login_web_notice_url, game_web_notice_url, customer_service_url;
	std::string runtime_ver = "1.0.0"; // version of the program; newer resources may need a newer program
	int pf_sdk_ver = 1; // version of the store's library; newer resources may need a newer one
	int pkg_type = 1; // a PkgType
	std::string operations_server; // URL for device activation, diagnostic logs and order numbers; empty for none
	std::string analytics_app_id, crash_report_app_id;
	std::string traffic_key_suffix; // part of the encryption key; must never be logged
	std::string update_public_key; // if set, updates must be signed with the matching private key

	bool serverMode = false; // the client runs as the logic of a battle server
	bool isSimulator() const { return !simulator_mode.empty(); }

	// Sets values from the command line, which replace those in game.ini and platform.ini.
	void overrideSettings(std::map<std::string, std::string> settings) { overriddenSettings = std::move(settings); }

	void load();

	struct Preloads { // skeletal animations that are built before the tables load
		std::function<int()> count;
		std::function<void(int place)> load; // `place` counts from 1
	};
	Preloads preloads;

	void loadAllTablesAtOnce(); // without the preloads
	// Loads one preload or table every hundredth of a second, reports the progress up to exactly 100 percent and then
	// calls `onDone`. A battle server or a simulator calls loadAllTablesAtOnce instead, and never `onDone`.
	void loadConfigFiles(std::function<void(double percent)> onProgress, std::function<void()> onDone);

private:
	std::map<std::string, std::string> overriddenSettings;
	Timer loadTimer;
};
