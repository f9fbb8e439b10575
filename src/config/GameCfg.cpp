/*
 * Fills the settings from game.ini and platform.ini and then, in a separate step, loads the design
 * tables. Command-line settings must be set before load, which mixes them into the text of both
 * files. The tables load either in one go or in small steps on a timer, which leaves time for a
 * progress display. Both ways load ResCfg first, then go through LOAD_LIST in its order, and use
 * loadTable, so that a table that fails doesn't stop the rest.
 */
#include "config/GameCfg.h"
#include "config/LoadList.h"
#include "config/tables/PushCfg.h"
#include "config/tables/ResCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "engine/Files.h"

namespace {
constexpr LoadEntry RESOURCES{"ResCfg", []() -> DesignTable & { return the<ResCfg>(); }}; // loads before LOAD_LIST

void gameFields(RowReader &key, GameCfg &cfg)
{
	key("host", cfg.host);
	key("port", cfg.port);
	key("edit_account_enabled", cfg.edit_account_enabled);
	key("user", cfg.user);
	key("showFPS", cfg.showFPS);
	key("testScene", cfg.testScene);
	key("clientMode", cfg.clientMode);
	key("skillDebug", cfg.skillDebug);
	key("talking_data_enabled", cfg.talking_data_enabled);
	key("crash_report_enabled", cfg.crash_report_enabled);
	key("recharge_enabled", cfg.recharge_enabled);
	key("tutorial", cfg.tutorial);
	key("simulator_mode", cfg.simulator_mode);
	key("simulator_parameter", cfg.simulator_parameter);
	// sanity_mode() looks at simulator_mode, so that field must be read before this line. The same
	// key is then read a second time, now as a number.
	if(cfg.sanity_mode())
		key("simulator_parameter", cfg.sanity_times);
}

void platformFields(RowReader &key, GameCfg &cfg)
{
	key("versionServer", cfg.versionServer);
	key("loginInfoServer", cfg.loginInfoServer);
	key("hide_game_title_loading", cfg.hide_game_title_loading);
	key("hide_logo_platforms", cfg.hide_logo_platforms);
	key("clientPlatform", cfg.platform);
	key("clientChannel", cfg.channel);
	key("purchaseNotificationURL", cfg.purchaseNotificationURL);
	key("loginVerificationURL", cfg.loginVerificationURL);
	key("showUserCenterBtn", cfg.showUserCenterBtn);
	key("login_web_notice_url", cfg.login_web_notice_url);
	key("game_web_notice_url", cfg.game_web_notice_url);
	key("customer_service_url", cfg.customer_service_url);
	key("runtime_ver", cfg.runtime_ver);
	key("pf_sdk_ver", cfg.pf_sdk_ver);
	key("pkg_type", cfg.pkg_type);
	key("operations_server", cfg.operations_server);
	// These are texts even if they consist of digits. A conversion like that in
	// ConfParser::getString would turn 00123 into 123.
	key.readRawText("analytics_app_id", cfg.analytics_app_id);
	key.readRawText("crash_report_app_id", cfg.crash_report_app_id);
	key.readRawText("traffic_key_suffix", cfg.traffic_key_suffix);
	key.readRawText("update_public_key", cfg.update_public_key);
}

void loadTable(const LoadEntry &entry)
{
	// An entry of LOAD_LIST may have a name but no table.
	if(!entry.table)
		return;
	cclog("%s.load()", entry.name);
	try {
		entry.table().load();
	} catch(const std::exception &error) { // the other tables must load anyway
		ccerr("%s failed to load: %s", entry.name, error.what());
	}
}
}

GameCfg::GameCfg() = default;
GameCfg::~GameCfg() = default;

void GameCfg::load()
{
	const std::string section = "root";
	const auto parseFile = [&](const char *file) {
		// The file may end without a line break or in another section, so the added text starts a
		// new line and returns to [root]. A missing file leaves just the overridden settings. An
		// override with an empty value, such as "host=", has no effect, because the parser ignores
		// lines without a value.
		std::string text = the<Files>().read(file).value_or("") + "\n[root]\n";
		// Settings from the command line come last, since later lines replace earlier ones.
		for(auto &[key, value] : overriddenSettings)
			text += key + "=" + value + "\n";
		return ConfParser::parse(text, the<ConfDialect>().used);
	};
	const ConfParser gameFile = parseFile("game.ini"), platformFile = parseFile("platform.ini");
	RowReader gameReader(gameFile, section), platformReader(platformFile, section);
	callSafely([&] { gameFields(gameReader, *this); });
	callSafely([&] { platformFields(platformReader, *this); });

	cclog("server: %s:%d", host, port);
	cclog("showFPS: %s", showFPS);
	cclog("clientMode: %s", clientMode);
	cclog("testScene: %s", testScene);
	// PushCfg is not in LOAD_LIST, so the functions below don't load it.
	the<PushCfg>().load();
}

void GameCfg::loadAllTablesAtOnce()
{
	loadTable(RESOURCES);
	for(auto &entry : LOAD_LIST)
		loadTable(entry);
}

void GameCfg::loadConfigFiles(std::function<void(double)> onProgress, std::function<void()> onDone)
{
	const Monitored here("GameCfg::loadConfigFiles");
	if(serverMode || isSimulator())
		return loadAllTablesAtOnce();

	loadTable(RESOURCES); // the preloads depend on it
	constexpr double INTERVAL = 0.01; // seconds
	// Calling an empty std::function would throw. With a count of 0, preloads.load is never called
	// either.
	const int preloadCount = preloads.count ? preloads.count() : 0;
	const int totalCount = preloadCount + LOAD_LIST_SIZE;
	loadTimer = the<Timers>().every(INTERVAL, [=, this, position = 0](double) mutable { // `position` counts from 1
		position++;
		// The end has its own tick after the last step, so onDone comes one interval after the
		// report of 100 percent.
		if(position > totalCount) {
			ccinfo("config loading completed...");
			loadTimer.stop(); // this function exists until it returns
			onDone();
			return;
		}

		// With 3 preloads, positions 1 to 3 are preloads and position 4 loads LOAD_LIST[0].
		if(position <= preloadCount)
			callSafely([&] { preloads.load(position); });
		else
			loadTable(LOAD_LIST[position - preloadCount - 1]);
		const double percent = position * 100.0 / totalCount;
		cclog("loaded %d of %d, %.2f%%", position, totalCount, percent);
		onProgress(percent);
	});
}
