/*
 * Tests the services around the game: error reports, settings, messages from the server, reminders
 * and web pages. Tests based on SystemTest let the test server push a message or read what it has
 * received, while the Sweer tests need only a bare Runtime without a game. A new Runtime within a
 * test stands for the next start, which shares nothing with the first but the files. The web page
 * test puts a recorder in place of the native layer and compares its calls.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "MemoryHttp.h"
#include "PhoneRecorder.h"
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "config/tables/PushCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SettingManager.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/system/AntiRevelController.h"
#include "features/system/PushController.h"
#include "features/system/SweerController.h"
#include "features/system/SystemController.h"
#include "features/system/WebNoticeUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_10.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"

namespace {
class SystemTest : public GameTest {
protected:
	// Needs a player who is online, so enterGame has to come first. The tick gives the message
	// time to arrive and take effect.
	void receive(const auto &message)
	{
		server().onlinePlayers()[0]->push(message);
		tick(0.1);
	}
	// A missing file reads as an empty text, so a search in it fails instead of the read.
	std::string readReminderFile() { return readFile(files.path("data/notification.conf")).value_or(""); }
};
}

// ---------------------------------------------------------------- errors

TEST_F(SystemTest, EachErrorReachesTheServerOnce)
{
	enterGame();
	the<SweerController>().subscribeToErrors();
	// Three equal errors and a different one make two reports.
	for(int i = 0; i < 3; i++)
		ccerr("the same %d", 1);
	ccerr("another");
	tick(0.1);
	EXPECT_EQ(server().countReceived<ReportClientError>(), 2);
	const auto report = server().lastReceived<ReportClientError>();
	// Compares only both ends, because the line number between them changes with every edit of
	// this file.
	EXPECT_TRUE(report->exception.starts_with("[E][SystemTest.cpp:") && report->exception.ends_with("] another"));
	EXPECT_EQ(report->client_ver, the<BootRecord>().filesinfo.revision);
	EXPECT_EQ(report->channel, "dev");

	// The long text still has to arrive, as the third report.
	the<SweerController>().notify_exception(std::string(70000, 'x')); // too long for one message
	tick(0.1);
	EXPECT_EQ(server().countReceived<ReportClientError>(), 3);
}

TEST(Sweer, KeepsTheLatestErrorsInOrder)
{
	Runtime run;
	auto &sweer = the<SweerController>();
	// The list holds 30 errors, so e31 pushes out e1 and e2 becomes the first. If the repeated e1
	// below were added again, e2 would be gone too.
	for(int i = 1; i <= 31; i++)
		sweer.notify_exception("e" + std::to_string(i));
	sweer.notify_debug_log("line");
	sweer.notify_exception("e1"); // already reported, though no longer kept
	EXPECT_EQ(sweer.getAllSwerrs().size(), 30u);
	EXPECT_EQ(sweer.getAllSwerrs().front(), "e2");
	EXPECT_EQ(sweer.getAllLogs().back(), "line");

	// In server mode an error goes to the host through sendToHost, and debug lines are dropped.
	// The error itself still enters the log, which is why "battle" is its last line.
	the<GameCfg>().serverMode = true;
	std::string host;
	sweer.sendToHost = [&](const BattleHostError &report) { host += report.exception; };
	sweer.notify_exception("battle");
	sweer.notify_debug_log("not kept");
	EXPECT_EQ(host, "battle");
	EXPECT_EQ(sweer.getAllLogs().back(), "battle");
}

TEST(Sweer, SameDiagnosticReportIsSentOnlyOnce)
{
	Runtime run;
	const auto http = std::make_shared<MemoryHttp>();
	run.provide<Http>(http);
	the<GameCfg>().operations_server = "http://ops";
	the<GameCfg>().platform = "store";
	auto &sweer = the<SweerController>();
	for(int i = 0; i < 2; i++)
		sweer.curl_report_diagnostic_log("check_assets", "url=a b&c\n");
	ASSERT_EQ(http->requests.size(), 1u);
	// The values are encoded as form data: a space becomes `+`, `_` becomes %5F, and the single
	// newline becomes %0D%0A.
	EXPECT_EQ(http->requests[0].url,
			  "http://ops/omintf/log_diagnostic.php?type=check%5Fassets&content=url%3Da+b%26c%0D%0A"
			  "&sn=0&player_id=0&account_name=&client_ver=&client_platform=store&client_device="
			  "&client_os=");

	the<RoleController>().set_account_name("me");
	sweer.curl_report_diagnostic_log("check_assets", "url=a b&c\n");
	EXPECT_EQ(http->requests.size(), 2u) << "the new account name makes it a different request";
}

// ---------------------------------------------------------------- settings

TEST_F(SystemTest, SettingsAreKeptForTheNextRun)
{
	enterGame();
	the<Screens>().show("SettingUI");
	tick(1);
	const Node &music = *findVisibleNode("nodeMusic");
	// A tap at 30% of the slider's width has to give a volume of about 0.3.
	tap(music.localToWorld({music.size().width * 0.3f, music.size().height / 2}));
	tap("btnShowHide");
	tick(0.5);
	EXPECT_EQ(server().lastReceived<SetOtherPlayersHidden>()->hide_others, 1);

	// From here on `the` finds the objects of this new Runtime. They know nothing of the first
	// run, so the values can only come from the same writable folder.
	Runtime next;
	the<Files>().setWritableFolder(files.path("data"));
	EXPECT_NEAR(the<SettingManager>().getSettingByKey(SETTING_KEY_MUSIC_VOLUME).value(), 0.3, 0.02);
	EXPECT_EQ(the<SettingManager>().getSettingByKey(SETTING_KEY_HIDE_OTHERS), 1);
}

// ---------------------------------------------------------------- messages from the server

TEST_F(SystemTest, WarnsMinorsEveryHalfHourFromThreeToFiveHours)
{
	enterGame();
	// The server counts in quarters of an hour: 14 / 4 = 3.5 hours. 13 is 3.25 hours, between two
	// warnings, so its empty text stands for no alert.
	for(auto [quarterHours, hours] : {std::pair{12, "3"}, {14, "3.5"}, {16, "4"}, {18, "4.5"}, {20, "5"}, {13, ""}}) {
		// An alert left from the previous pass would count as a new one.
		hideAlert();
		receive(PlayTimeReached{static_cast<int16_t>(quarterHours)});
		EXPECT_EQ(isAlertActive(), *hours != 0) << quarterHours;
		// For the quiet case this searches for an empty text, which is always found, so only the
		// check above matters there.
		EXPECT_NE(alertText().find(*hours ? hours + std::string("小时") : ""), std::string::npos) << quarterHours;
	}

	the<AntiRevelController>().sdk_anti_addiction_state = 2;
	the<AntiRevelController>().update_idcard_state();
	tick(0.1);
	EXPECT_EQ(server().lastReceived<ReportIdentityState>()->idcard_state, 2);
}

TEST_F(SystemTest, ServerShowsAndHidesTheButtonForTrafficStatistics)
{
	enterGame();
	auto &system = the<SystemController>();
	const auto statistic = system.get_network_statistic();
	EXPECT_GT(statistic.total_send, 0u);
	// Before the first reset, the current count and the total are the same.
	EXPECT_EQ(statistic.cur_receive, statistic.total_receive);

	// The reset clears only the current counts. The heartbeat then adds 4 bytes to both, and no
	// tick may come before the checks, since other messages could add to them.
	system.reset_triffic_statistic();
	the<GameSocket>().send(SendHeartbeat{});
	EXPECT_EQ(system.get_network_statistic().cur_send, 4u);
	EXPECT_EQ(system.get_network_statistic().total_send, statistic.total_send + 4);

	const auto countButtons = [] { return the<GameMgr>().getGameScene()->children().size(); };
	const size_t buttonsBefore = countButtons();
	// Repeated states must change nothing: a second 1 adds no second button, and a second 0 takes
	// nothing else away.
	for(auto [state, newButtons] : {std::pair{1, 1}, {1, 1}, {0, 0}, {0, 0}, {1, 1}}) {
		receive(SystemPanelAccess{static_cast<uint8_t>(state)});
		EXPECT_EQ(countButtons(), buttonsBefore + newButtons);
	}
}

// ---------------------------------------------------------------- reminders

TEST_F(SystemTest, ReminderScheduleContainsOnlySelectedReminders)
{
	auto &push = the<PushController>();
	EXPECT_TRUE(readReminderFile().starts_with(
		"<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?><root><notification "));
	// Reminders come five minutes early, here for events at 12:00 and 18:30.
	EXPECT_NE(readReminderFile().find("schedule=\" 11:55 18:25\" />"), std::string::npos);
	EXPECT_NE(readReminderFile().find("schedule=\"\" />"), std::string::npos)
		<< "there is no stamina reminder before the stamina is known";
	EXPECT_TRUE(std::ranges::all_of(push.display_items, [](auto &item) { return item.selected; }));
	EXPECT_EQ(push.display_items[1].name, "12:00 包王争霸");

	auto &role = the<RoleController>();
	role.setRoleID(ObjId(1));
	role.getRoleInfo().ps = 40;
	role.getRoleInfo().ps_lim = 100;
	// Moves the clock to ten o'clock of the same day, so the expected time doesn't depend on when
	// the test runs.
	std::tm tenOClock = the<WallClock>().localTime();
	tenOClock.tm_hour = 10;
	tenOClock.tm_min = 0;
	tenOClock.tm_sec = 0;
	the<WallClock>().setTime(std::mktime(&tenOClock));
	// 100 - 40 = 60 points are missing. The 390 minutes from 10:00 to 16:30 make 6.5 minutes for
	// each.
	EXPECT_EQ(push.calcPhyStrengthRecoverTimeString(), "16:30");

	// Without item 1, its group keeps only the evening time. Items 3 to 6 are all world boss
	// reminders, so that group ends up with the marker NO_DATA instead of a list of times.
	push.display_items[1].selected = false;
	for(int boss = 3; boss <= 6; boss++)
		push.display_items[boss].selected = false;
	push.save_conf();
	EXPECT_NE(readReminderFile().find("schedule=\"16:30\" />"), std::string::npos);
	EXPECT_NE(readReminderFile().find("schedule=\" 18:25\" />"), std::string::npos);
	EXPECT_EQ(the<KeyValueStore>().getString("push_eating_game"), " 18:30");
	EXPECT_EQ(the<KeyValueStore>().getString("push_world_boss"), "NO_DATA");

	push.init(); // as at the next start
	std::string selection;
	for(auto &item : push.display_items)
		selection += item.selected ? '1' : '0';
	// One digit for each item: 1 and 3 to 6 are off, the other three are still on.
	EXPECT_EQ(selection, "10100001");
}

TEST_F(SystemTest, FailedWriteKeepsTheOldReminderSchedule)
{
	const std::string fileBefore = readReminderFile();
	// A folder that isn't empty takes the name of the new file, so the schedule can't be written
	// there. The stored selection must then stay as it was, too, to match the old file.
	std::filesystem::create_directories(files.path("data/notification.conf.new/full"));
	the<PushController>().display_items[1].selected = false;
	the<PushController>().save_conf();
	EXPECT_EQ(readReminderFile(), fileBefore);
	EXPECT_EQ(the<KeyValueStore>().getString("push_eating_game"), " 12:00 18:30");
}

// ---------------------------------------------------------------- web pages

namespace {
class WideWindowTest : public GameTest {
protected:
	WideWindowTest() : GameTest(nullptr, {}, {1920, 1280}) {}
};
}

// The page's position is calculated before the screen is scaled, but has to match the scaled frame.
TEST_F(WideWindowTest, WebPageCoversItsFrame)
{
	// Has to be in place before the game starts, so that the game talks to the recorder. The calls
	// made while entering are discarded below.
	const auto phone = std::make_shared<PhoneRecorder>(TargetPlatform::ios);
	Runtime::current()->provide<NativeLayer>(phone);
	enterGame();
	phone->calls.clear();
	WebNoticeUI::showDlg("http://page");
	// While the first page is open, a second request must be ignored: one call with the first
	// address is expected.
	WebNoticeUI::showDlg("http://other");
	tick(1);
	const Node &frame = WebNoticeUI::getBuiltInstance()->node("sprContent");
	const Size visibleSize = the<Theatre>().visibleSize();
	// In nodes y grows upwards, so the upper edge is at the frame's height. The web view counts
	// from the top of the screen, hence the subtraction from the visible height below.
	const Vec2 upperLeft = frame.localToWorld({0, frame.size().height});
	const Vec2 lowerRight = frame.localToWorld({frame.size().width, 0});
	const auto toPixels = [&](float units) { return std::lround(units * 1920 / visibleSize.width); };
	const std::string expectedCall =
		fillPlaceholders("open_web_view x=%d y=%d width=%d height=%d url='http://page'",
						 {toPixels(upperLeft.x), toPixels(visibleSize.height - upperLeft.y),
						  toPixels(lowerRight.x - upperLeft.x), toPixels(upperLeft.y - lowerRight.y)});
	EXPECT_EQ(phone->takeCalls(), std::vector{expectedCall});

	WebNoticeUI::closeDlg();
	tick(1);
	EXPECT_EQ(phone->takeCalls(), std::vector<std::string>{"close_web_view"});

	WebNoticeUI::showDlg("http://page");
	tick(1);
	phone->calls.clear();
	// The web view lies outside the scene, so a reset of the game has to close it explicitly.
	the<GameMgr>().reset();
	EXPECT_EQ(phone->takeCalls(), std::vector<std::string>{"close_web_view"});
}
