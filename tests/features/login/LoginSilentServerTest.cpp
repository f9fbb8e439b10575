/*
 * Leaves steps of the login unanswered, or answers them late, and checks that the player can go on
 * without a step being done twice. Most tests replace a handler of the fake server, wait for the
 * alert about the missing answer and then retry. A late reply is sent by hand through a Line that
 * a handler has kept. Where a version check has to hang, DelayedHttp takes the place of the normal
 * Http service until the test finishes the request. The counts of received messages show whether
 * the client repeated or held back a request.
 */
#include "app/Boot.h"
#include "core/Event.h"
#include "features/login/LoginController.h"
#include "features/login/LoginTest.h"
#include "features/role/RoleController.h"
#include "gameserver/Town.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"

namespace {
// Keeps the request until the test answers it.
struct DelayedHttp : Http {
	// There is room for one request: a second one replaces the first, which then can't be answered
	// any more.
	HttpRequest pendingRequest;
	void perform(HttpRequest request) override { pendingRequest = std::move(request); }
};
}

// The server doesn't answer a step of the login, or only late. After a while an alert offers to retry.
class LoginSilentServerTest : public LoginTest {
protected:
	// From now on the version of the game is checked before each login, and the reply is delayed.
	void delayVersionChecks()
	{
		// Takes effect for requests made from now on, so it has to be called before the tap that
		// starts the new login.
		Runtime::current()->provide<Http>(delayedHttp);
		the<GameCfg>().versionServer = OPERATOR;
	}
	void finishVersionCheck()
	{
		// Replies with the revision that the game has booted with, so the check finds nothing to
		// update. A request must be pending.
		delayedHttp->pendingRequest.complete(
			{.status = 200, .body = "return {revision=\"" + the<BootRecord>().filesinfo.revision + "\"}"});
	}
	static constexpr double SCREEN_LOCK_SECONDS = 11;
	// Input is ignored while the screen is locked after a request. A key pressed earlier would
	// have no effect and the test would prove nothing.
	void waitUntilScreenUnlocks() { tick(SCREEN_LOCK_SECONDS); }

	std::shared_ptr<DelayedHttp> delayedHttp = std::make_shared<DelayedHttp>();
};

// ---------------------------------------------------------------- steps without a reply

TEST_F(LoginSilentServerTest, AccountCanBeSentAgain)
{
	openLogin();
	typeText(ACCOUNT);
	server().ignoreMessage<LogIn>();
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::LoggingIn));
	ASSERT_TRUE(waitForNoAnswerAlert());

	// This handler stands in for the server's own, so it has to note the account and start the
	// encryption itself before LoggedIn is returned.
	server().answer<LogIn>([this](Line &line, const LogIn &request) {
		line.account = request.account;
		line.startEncryption(request.account + server().encryptionKeySuffix());
		return LoggedIn{};
	});
	tapAlertButton("btnOk");
	EXPECT_TRUE(reachesPhase(LoginPhase::Creating));
}

TEST_F(LoginSilentServerTest, NewRoleCanEnterAgain)
{
	openRoleCreation();
	server().ignoreMessage<EnterGame>();
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
	ASSERT_TRUE(waitForNoAnswerAlert());

	// The server has created the role although the client never got into the game with it.
	const auto hero = server().rolesInAccount(ACCOUNT)[0];
	hero->newcomer = false; // skips the first fight
	server().answer<EnterGame>([=, this](Line &line, const EnterGame &) { server().enterGame(line, hero, false); });
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
	// Waits past the time at which a timeout left over from the first attempt would end the
	// running game.
	EXPECT_FALSE(wait([] { return the<Session>().phase != LoginPhase::Playing; }, 16));
}

TEST_F(LoginSilentServerTest, RoleCanBeChosenAgain)
{
	createHero();
	server().ignoreMessage<EnterGame>();
	openRoleChoice();
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
	// No alert may appear after the first unanswered choice. Only the second one, below, leads to
	// the offer of a new login.
	EXPECT_FALSE(wait([] { return isAlertActive(); }, 16)) << "the player may choose again on the same connection";

	pressKey("return");
	ASSERT_TRUE(wait([this] { return server().countReceived<EnterGame>() == 2; }));
	EXPECT_TRUE(waitForNoAnswerAlert()) << "the second time, only a new login can help";
}

// ---------------------------------------------------------------- no scene

// The server sends the role, but doesn't tell which scene the hero is in.
class LoginWithoutSceneTest : public LoginSilentServerTest {
protected:
	void enterWithoutScene(bool sendsSceneBeforeRole)
	{
		const auto hero = createHero();
		server().answer<EnterGame>([=](Line &line, const EnterGame &) {
			// The scene is sent ahead of the role if requested. In both cases nothing about a
			// scene follows the role, which is what the client waits for.
			if(sendsSceneBeforeRole)
				line.send(SceneEntered{.scene = TOWN});
			return hero->role;
		});
		openRoleChoice();
		pressKey("return");
		ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
	}
};

TEST_F(LoginWithoutSceneTest, ConnectionCountsAsLost)
{
	enterWithoutScene(false);
	EXPECT_TRUE(reachesPhase(LoginPhase::Lost, 16));
}

TEST_F(LoginWithoutSceneTest, SceneBeforeTheRoleIsIgnored)
{
	enterWithoutScene(true);
	// The early scene must not count as the missing one, so the connection is given up just as
	// without it.
	EXPECT_TRUE(reachesPhase(LoginPhase::Lost, 16));
	EXPECT_EQ(errors.size(), 1u) << "no scene can be entered before the game has started";
	errors.clear();
}

// ---------------------------------------------------------------- late replies

TEST_F(LoginSilentServerTest, PlayerCanEnterDespiteLateReplies)
{
	const auto hero = createHero();
	Line *connection = nullptr;
	// Prepares the connection like a normal login but returns no reply. The test sends LoggedIn
	// later through the remembered connection.
	server().answer<LogIn>([&](Line &line, const LogIn &request) {
		connection = &line;
		line.account = request.account;
		line.startEncryption(request.account + server().encryptionKeySuffix());
	});
	server().ignoreMessage<EnterGame>();
	logIn();
	ASSERT_TRUE(waitForNoAnswerAlert());

	tick(60);
	// The reply comes a minute late, while the alert is still open. It must continue the login and
	// remove the alert without a tap.
	connection->send(LoggedIn{});
	waitForRoleScreen(LoginPhase::Choosing);
	EXPECT_FALSE(isAlertActive());

	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
	// Longer than the 16 seconds that other tests allow for a timeout, so the entry really is late
	// when the server grants it.
	tick(40);
	server().enterGame(*connection, hero, false);
	ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
	tick(1);
	EXPECT_FALSE(isAlertActive());
}

// The server answers the choice of the first role only when the player has chosen another one.
class LoginTwoChoicesTest : public LoginSilentServerTest {
protected:
	LoginTwoChoicesTest()
	{
		const auto firstHero = createHero();
		createHero();
		server().answer<EnterGame>([this, firstHero](Line &line, const EnterGame &request) {
			// The number of logins identifies the connection: if it hasn't changed since the first
			// choice, both choices came over the same one.
			const int loginCount = server().countReceived<LogIn>();
			if(request.playerid == firstHero->id) {
				loginOfFirstHero = loginCount;
				return;
			}
			const bool isSameConnection = loginOfFirstHero == loginCount;
			// On the same connection the late answer for the first hero arrives just before the
			// one for the last, and the client has to drop it. After a new login there is no such
			// answer to send.
			if(isSameConnection)
				server().enterGame(line, firstHero, false);
			// The last role in the account is the one chosen second, either the second hero or a
			// role created in the meantime.
			server().enterGame(line, server().rolesInAccount(ACCOUNT).back(), false);
		});
	}
	// Chooses the first role, and later the one with this button. Only the last role may enter.
	void expectOnlyLastChoiceEnters(const char *roleButton)
	{
		openRoleChoice();
		pressKey("return");
		ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
		// The first choice has to time out before the player can choose again.
		tick(16);

		// Records each role that the client accepts. Comparing the whole list also catches a first
		// hero who enters briefly and is then replaced.
		the<EventDispatcher>().addListener("ON_ROLE_INFO",
										   [&] { enteredNames.push_back(the<RoleController>().get_name()); });
		tap(roleButton);
		tick(0.5);
		pressKey("return");
		ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
		tick(3);
		EXPECT_EQ(enteredNames, std::vector{server().rolesInAccount(ACCOUNT).back()->role.ga.name});
	}

private:
	std::vector<std::string> enteredNames;
	int loginOfFirstHero = 0; // the number of the login that chose the first role
};

TEST_F(LoginTwoChoicesTest, OnlyTheLastChosenRoleEnters)
{
	expectOnlyLastChoiceEnters("menuItem2");
}

TEST_F(LoginTwoChoicesTest, OnlyTheNewRoleEntersAfterAnEarlierChoice)
{
	expectOnlyLastChoiceEnters("menuItem3"); // creates a role
}

TEST_F(LoginSilentServerTest, LateVersionCheckDoesNotInterruptANewLogin)
{
	openLogin();
	typeText(ACCOUNT);
	server().ignoreMessage<LogIn>();
	pressKey("return");
	ASSERT_TRUE(waitForNoAnswerAlert());

	delayVersionChecks();
	tapAlertButton("btnOk");
	waitUntilScreenUnlocks();
	// Sends a second LogIn while the check started by the alert is still pending. When that check
	// finishes, it must not start a third login.
	pressKey("return");
	ASSERT_TRUE(wait([this] { return server().countReceived<LogIn>() == 2; }));
	finishVersionCheck();
	EXPECT_FALSE(wait([this] { return server().countReceived<LogIn>() > 2; }, 2));
}

// ---------------------------------------------------------------- the creation of a role

TEST_F(LoginSilentServerTest, RepeatedCreationDoesNotPreventAReconnect)
{
	openRoleCreation();
	server().ignoreMessage<CreateHero>();
	pressKey("return");
	waitUntilScreenUnlocks();
	pressKey("return");
	// The first request was sent 11 seconds ago, so its timeout is due after login_timeout - 11
	// seconds, plus one as tolerance. If the second request restarted the timer, the alert would
	// come too late for this limit.
	ASSERT_TRUE(waitForAlert("login.no_answer", LoginController::login_timeout - SCREEN_LOCK_SECONDS + 1))
		<< "the second request extends the timeout";
	ASSERT_EQ(server().countReceived<CreateHero>(), 2);

	delayVersionChecks();
	tapAlertButton("btnOk");
	waitUntilScreenUnlocks();
	pressKey("return");
	// The new connection is still waiting for its version check, and the old one must not be used
	// any more, so the count stays at 2.
	EXPECT_EQ(server().countReceived<CreateHero>(), 2) << "nothing is sent on the abandoned connection";

	finishVersionCheck();
	// The first request for the roles belongs to the original login, the second shows that the
	// reconnect got through.
	EXPECT_TRUE(wait([this] { return server().countReceived<RequestAccountHeroes>() == 2; }));
}

TEST_F(LoginSilentServerTest, NewRoleIsCreatedOnlyOnce)
{
	openRoleCreation();
	// The list of the first login has already arrived, so this affects only the one requested
	// after a retry.
	server().ignoreMessage<RequestAccountHeroes>();
	server().ignoreMessage<EnterGame>();
	pressKey("return");
	// The first wait is for entering with the new role. The retry then logs in again and waits for
	// the list. In both phases the return key must not create the role once more.
	for(const LoginPhase phaseWithoutReply : {LoginPhase::Entering, LoginPhase::ListingRoles}) {
		ASSERT_TRUE(reachesPhase(phaseWithoutReply));
		waitUntilScreenUnlocks();
		pressKey("return");
		EXPECT_EQ(server().countReceived<CreateHero>(), 1) << int(phaseWithoutReply);
		ASSERT_TRUE(waitForNoAnswerAlert());
		tapAlertButton("btnOk");
	}
}

TEST_F(LoginSilentServerTest, NewRoleIsListedAfterLoggingInAgain)
{
	openRoleCreation();
	server().ignoreMessage<EnterGame>();
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
	ASSERT_TRUE(waitForNoAnswerAlert());

	delayVersionChecks();
	tapAlertButton("btnOk");
	waitUntilScreenUnlocks();
	pressKey("escape"); // back to the login, while the version is still being checked
	tick(1);
	// The delayed check stays unfinished for good. The version server is still set, so the new
	// login is checked too, but now by the normal service, which replies.
	Runtime::current()->provide<Http>(http);
	typeText(ACCOUNT);
	pressKey("return");
	// The phase is Choosing and not Creating, because the server already has the role from the
	// first attempt.
	EXPECT_TRUE(reachesPhase(LoginPhase::Choosing)) << alertText();
}
