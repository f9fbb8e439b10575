/*
 * Plays the way from the login screen into the town with keys, typed text and taps, then checks
 * the client's phase and the messages that reached the game server in the same process. The tests
 * share the steps of LoginSteps: open the login, send an account, wait for LoginPhase::Creating or
 * Choosing, and go on to Playing. What a test prepares on the server, such as a hero or a refusal,
 * has to be there before the login it should affect. A second fixture gets its account from a
 * callback of the phone platform instead of the keyboard.
 */
#include "features/login/LoginTest.h"
#include "PhoneRecorder.h"
#include "Shown.h"
#include "app/phone/PhoneCallbacks.h"
#include "engine/EditBox.h"
#include "engine/KeyValueStore.h"
#include "features/login/ChooseRoleUI.h"
#include "features/login/ChooseServerUI.h"
#include "features/login/CreationUI.h"
#include "features/login/LoginUI.h"
#include "features/role/RoleController.h"
#include "features/system/WebNoticeUI.h"
#include "net/GameSocket.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_15.h"
#include "ui/ScreenLock.h"

namespace {
template <class Screen> void showOnStage()
{
	the<Theatre>().stage()->addNew<Screen>();
}
const Shown login(showOnStage<LoginUI>), creation(showOnStage<CreationUI>);
const Shown choice([] {
	// No login fills the session here, so a role is put into it before the screen opens.
	the<Session>().roles = {{.player_id = ObjId(1), .career = Career::eSpear, .gender = GenderType::Male}};
	showOnStage<ChooseRoleUI>();
});
const Shown notice([] { WebNoticeUI::showDlg(""); });
}

// ---------------------------------------------------------------- the way into the game

TEST_F(LoginTest, NewPlayerCanEnterWithKeyboardOnly)
{
	openLogin();
	pressKey("return"); // too early: the client asks for an account name and focuses its field
	typeText(" 灯 ");
	pressKey("return");
	// An ASSERT that fails inside this helper leaves just the helper. The test itself would go on,
	// so later failures can follow from this one.
	waitForRoleScreen(LoginPhase::Creating);
	const auto login = server().lastReceived<LogIn>();
	EXPECT_EQ(login->account, "灯") << "spaces are removed";
	EXPECT_EQ(login->sn, 1);

	pressKey("down"); // another career
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
	// The test never types a name for the hero. It takes the one the client sent and finds the new
	// player by it.
	const auto creation = server().lastReceived<CreateHero>();
	const auto player = server().findPlayerByName(creation->name);
	ASSERT_TRUE(player);
	EXPECT_EQ(server().lastReceived<EnterGame>()->playerid, player->id);
	EXPECT_EQ(the<RoleController>().get_name(), creation->name);
	// Later events may have followed, since the first fight begins at once.
	EXPECT_GE(server().lastReceived<ReportNewPlayerStep>()->event, LogEventType::eRoleCreated);
	EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); })) << "the first fight doesn't begin";
}

TEST_F(LoginTest, ClientRequestsItsDataOnceAfterEntering)
{
	// enterTown ends with a tick of one second after the phase Playing, so a request repeated
	// within that second would be counted as well.
	enterTown();
	EXPECT_EQ(server().countReceived<RequestWornEquipment>(), 1);
	EXPECT_EQ(server().countReceived<RequestUnreadMailCount>(), 1);
	EXPECT_EQ(server().countReceived<RequestSlotLottery>(), 1);
}

// Measured from the start of the program, including its opening screens.
TEST_F(LoginTest, LoginWithExistingCharacterTakesLessThanFifteenSeconds)
{
	constexpr double MAX_SECONDS = 15;
	createHero();
	double secondsPassed = 0;
	// Adds one FRAME per tick, so game time is measured and not the speed of the computer. The
	// three waits share one limit of 4 * 15 = 60 seconds, which ends the test even if the login
	// hangs.
	const auto tickUntil = [&](const std::function<bool()> &condition) {
		for(; secondsPassed < 4 * MAX_SECONDS && !condition(); secondsPassed += FRAME)
			tick();
	};

	tickUntil([] { return the<Input>().isTyping(); });
	typeText(ACCOUNT);
	pressKey("return");
	tickUntil([] { return ChooseRoleUI::isOpen(); });
	// The same pause as in waitForRoleScreen, because the screen ignores keys while it fades in.
	tick(0.5);
	pressKey("return");
	tickUntil([] { return the<Session>().phase == LoginPhase::Playing; });
	EXPECT_LT(secondsPassed, MAX_SECONDS);
}

TEST_F(LoginTest, PlayerCanGoBackAndUseAnotherAccount)
{
	openRoleCreation();
	pressKey("escape");
	tick(1);
	EXPECT_EQ(the<Session>().phase, LoginPhase::Idle);
	EXPECT_FALSE(isAlertActive());

	// The former account "me" must be gone from the field, or the server would receive more than
	// "you".
	typeText("you");
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));
	EXPECT_EQ(server().lastReceived<LogIn>()->account, "you");
}

// The server's notices to all players may arrive while the player still chooses a role.
TEST_F(LoginTest, NoticeDuringRoleChoiceDoesNotBlockLaterNotices)
{
	constexpr int NOTICE_IN_TOWN = 2;
	const auto isNoticeVisible = [this] { return findVisibleNode("nodeNotice"); };
	createHero();
	openRoleChoice();
	// Hands the notice straight to the client's socket, as if it had just arrived. The server
	// takes no part in it.
	the<GameSocket>().dispatchMessage(ServerNotice{NOTICE_IN_TOWN, "早"});
	EXPECT_FALSE(isNoticeVisible());

	pressKey("return");
	EXPECT_TRUE(wait(isNoticeVisible, 20)) << "the early notice appears once the player is in town";
	// The first notice has to vanish before the second one is sent. Otherwise the last check could
	// see the old notice.
	EXPECT_TRUE(wait([&] { return !isNoticeVisible(); }, 20));
	the<GameSocket>().dispatchMessage(ServerNotice{NOTICE_IN_TOWN, "晚"});
	EXPECT_TRUE(isNoticeVisible());
}

// ---------------------------------------------------------------- refusals

TEST_F(LoginTest, RefusedLoginShowsReasonAndCanBeRepeated)
{
	openLogin();
	typeText(ACCOUNT);
	// The account is typed once and stays in the field, so each round needs just the return key.
	// Every round replaces the server's answer, and reason 2, for example, must show the text
	// "login.scmd_10000_ret_2".
	for(const uint8_t reason : {1, 2, 3, 4, 5}) {
		SCOPED_TRACE(int(reason));
		const std::string message = text("login.scmd_10000_ret_" + std::to_string(reason));
		refuseLogins(reason);
		pressKey("return");
		EXPECT_TRUE(wait([&] { return isShown(message); }));
		EXPECT_EQ(the<Session>().phase, LoginPhase::Refused);
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }));
		EXPECT_FALSE(isAlertActive());
	}
	// One request per reason: the client must not repeat a refused login on its own.
	EXPECT_EQ(server().countReceived<LogIn>(), 5);
}

TEST_F(LoginTest, RefusedRoleNameCanBeCorrected)
{
	constexpr const char *SIX_LETTERS = "一二三四五六", *SEVEN_LETTERS = "一二三四五六七", *TAKEN = " 影 ";
	// The name is taken by a different account, so that ACCOUNT still has no role and gets to the
	// screen for creating one.
	server().createRole("other", "影", Career::eSword, GenderType::Female);
	openRoleCreation();
	auto &nameBox = *the<Theatre>().stage()->find<EditBox>("editName");
	// The first two names are refused by the client. The third reaches the server and is refused
	// although it is typed with spaces around it, so those don't make a name different.
	for(auto [name, message] : {std::pair{"  ", "create_role.role_name_empty"},
								{SEVEN_LETTERS, "create_role.role_name_too_long"},
								{TAKEN, "login.create_account.ret_1"}}) {
		nameBox.setText(name);
		pressKey("return");
		EXPECT_TRUE(wait([&, message = text(message)] { return isShown(message); })) << message;
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		// The field keeps the text as it was typed, with its spaces, so that the player can
		// correct it.
		EXPECT_EQ(nameBox.text(), name);
	}
	EXPECT_EQ(server().countReceived<CreateHero>(), 1) << "only the server knows which names are taken";

	// Six letters are the longest name allowed: one more was refused above.
	nameBox.setText(SIX_LETTERS);
	pressKey("return");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

// ---------------------------------------------------------------- repeated taps

TEST_F(LoginTest, RepeatedKeyPressesDoNotPreventLogin)
{
	openLogin();
	typeText(ACCOUNT);
	tap("ttfZoneInfo");
	ASSERT_TRUE(wait([] { return ChooseServerUI::getBuiltInstance(); }));
	setLatency(0.4);
	// Stops as soon as the dialog is gone. On the next screen the return key would create a
	// character and move the phase on from Creating.
	for(int taps = 0; taps < 4 && ChooseServerUI::getBuiltInstance(); taps++) {
		pressKey("return");
		tick(0.8);
	}

	EXPECT_EQ(the<Session>().phase, LoginPhase::Creating);
	EXPECT_EQ(server().countReceived<LogIn>(), 1);
}

TEST_F(LoginTest, RepeatedLoginTapNeitherCreatesNorChoosesACharacter)
{
	constexpr const char *OTHER_ACCOUNT = "you";
	setLatency(0); // the next tap comes before the player has seen the new screen
	// The offsets below are multiplied by this factor to match the size of the window. With a
	// width of 960 and a factor of 1 the point is 480 + 382 = 862 from the left and 60 up.
	const float scale = the<GameMgr>().getScaleFactor();
	// The right end of the login button. The next screens have their button to create or choose a role there.
	const Vec2 button{the<Theatre>().visibleSize().width / 2 + 382 * scale, 60 * scale};
	// Only this account gets a hero, so the two rounds lead to different screens: "me" to creating
	// a role, "you" to choosing one.
	createHero(OTHER_ACCOUNT);
	openLogin();
	for(auto [account, nextPhase] : {std::pair(ACCOUNT, LoginPhase::Creating), {OTHER_ACCOUNT, LoginPhase::Choosing}}) {
		typeText(account);
		tap(button);
		ASSERT_TRUE(reachesPhase(nextPhase));

		pressKey("return"); // ignored while the screen fades in
		tick(GameMgr::FADE);
		tap(button);
		// Here a wait that runs out is the success: the phase must stay the same for 4 seconds.
		// The count below also catches a request that the server would have refused.
		EXPECT_FALSE(wait([=] { return the<Session>().phase != nextPhase; }, 4)) << account;
		EXPECT_EQ(server().countReceived<CreateHero>(), 0);

		// The second round needs the login screen again to type its account.
		pressKey("escape");
		tick(1);
	}

	tap("btnEnter");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

// ---------------------------------------------------------------- a store's account

class LoginStoreAccountTest : public LoginTest {
protected:
	// The recorder and the settings must be in place before openLogin, because opening the login
	// scene already asks the platform for an account.
	LoginStoreAccountTest()
	{
		Runtime::current()->provide<NativeLayer>(phone);
		the<GameCfg>().platform = "store";
		the<GameCfg>().edit_account_enabled = false;
		openLogin();
	}
	void finishStoreLogin()
	{
		// The values are joined by ^. The tests meet the first three again: 7 in the account
		// "store_7", 灯 on the screen, and the third as the password of the login.
		handlePhoneEvent("platform_sdk_enterGameSuccessCallback", {"7^灯^secret^17"});
		tick(0.5);
	}

	const std::shared_ptr<PhoneRecorder> phone = std::make_shared<PhoneRecorder>(TargetPlatform::android);
};

TEST_F(LoginStoreAccountTest, FailedStoreLoginCanBeRepeated)
{
	EXPECT_EQ(phone->takeCalls().back(), "sdk_enterGame");
	handlePhoneEvent("platform_sdk_enterGameFailedCallback");
	tapAlertButton("btnOk");
	// takeCalls also empties the record, so exactly one new call is found after the alert was
	// answered.
	EXPECT_EQ(phone->takeCalls(), std::vector<std::string>{"sdk_enterGame"});
}

TEST_F(LoginStoreAccountTest, StoreAccountEntersItsLastServer)
{
	// Drops the calls made while the login opened, so that index 0 below is the first call after
	// the store's answer.
	phone->takeCalls();
	finishStoreLogin();
	EXPECT_EQ(phone->takeCalls()[0], "query_anti_addiction_state '7'");
	EXPECT_TRUE(isShown("灯"));
	EXPECT_TRUE(isShown("31区 灯影城 (空闲)")) << "the account's last server is preselected";

	finishStoreLogin();
	EXPECT_EQ(http->requests.size(), 1u) << "the server list is requested only once for the same account";

	// The store login has opened the web notice too, so it is closed before the key is meant for
	// the login screen.
	WebNoticeUI::closeDlg();
	tick(0.5);
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));
	const auto login = server().lastReceived<LogIn>();
	EXPECT_EQ(login->account, "store_7");
	EXPECT_EQ(login->pass, "secret");
	EXPECT_EQ(login->sn, 31);
}

TEST_F(LoginStoreAccountTest, WebNoticeAppearsOnceADay)
{
	constexpr int DAY = 24 * 3600;
	finishStoreLogin();
	ASSERT_TRUE(WebNoticeUI::getBuiltInstance());
	WebNoticeUI::closeDlg();
	tick(0.5);

	// October has 31 days, so 31 days before a day in November is the same day of the month: 10
	// November gives 10 October. The last case depends on this.
	the<WallClock>().setTime(Weather().startTime); // a day in November
	const int now = the<WallClock>().now();
	const struct {
		const char *lastNotice;
		int time;
		bool isDue;
	} cases[] = {{"never", 0, true},
				 {"today", now, false},
				 {"yesterday", now - DAY, true},
				 {"31 days ago, on the same day of the month", now - 31 * DAY, false}}; // only this day is compared
	for(auto &testCase : cases) {
		// The flag is cleared in each round so that the stored time alone decides.
		the<Session>().noticeShown = false;
		the<KeyValueStore>().setInt(LoginUI::WEB_NOTICE_TIME, testCase.time);
		LoginUI::current()->showWebNotice();
		EXPECT_EQ(WebNoticeUI::getInstance() != nullptr, testCase.isDue) << testCase.lastNotice;
		WebNoticeUI::closeDlg();
		tick(0.5);
	}
}
