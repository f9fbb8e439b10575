/*
 * Breaks the connection at different moments and checks how the client finds its way back. The
 * usual course is to enter the town, prepare the server's behaviour, lose the connection and
 * accept the alert's offer. LoginPhase tells how far the client has come, and the alert's text
 * tells which problem it reports. The server must be prepared before the reconnect is accepted,
 * since the client's requests follow at once. The last fixture repeats one scenario for two kinds
 * of interruption and compares the progress in town with what the server should have recorded.
 */
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/login/LoginEvents.h"
#include "features/login/LoginTest.h"
#include "features/reward/WelfareUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Town.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/SceneController.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

// What happens when the connection is lost. An alert then offers to reconnect.
class LoginReconnectTest : public LoginTest {
protected:
	static constexpr int BARRIER = 41000201;

	// Somebody must be online, because the first element is taken unchecked. Call it after
	// entering the game, not between a loss and the next entry.
	Player &player() { return *server().onlinePlayers()[0]; }
	void loseConnection()
	{
		player().line->disconnect();
		ASSERT_TRUE(reachesPhase(LoginPhase::Lost));
	}
	void acceptReconnect() { tapAlertButton("btnOk"); }
};

TEST_F(LoginReconnectTest, PlayerReturnsToTheSamePlaceAfterAServerRestart)
{
	constexpr int PLACE = 700;
	enterTown();
	// The hero is held directly, since nobody is listed as online while the server is down.
	const auto hero = server().onlinePlayers()[0];
	hero->x = PLACE;
	int lostConnections = 0;
	// Counts the reported losses. The failed attempt to reconnect must not be reported as a second
	// loss, so the count has to stay at 1.
	const auto subscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [&] { lostConnections++; });
	server().shutDown();
	ASSERT_TRUE(reachesPhase(LoginPhase::Lost));
	EXPECT_EQ(alertText(), text("login.disconnect_content"));

	// The server is still down, so this attempt must fail. Only after acceptConnections can the
	// next one succeed.
	acceptReconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::ConnectFailed));
	EXPECT_EQ(alertText(), text("login.connect_failure_content"));

	acceptConnections();
	acceptReconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
	EXPECT_EQ(lostConnections, 1);
	EXPECT_EQ(server().countReceived<RequestAccountHeroes>(), 1)
		<< "the client reconnects without asking for the roles again";
	EXPECT_EQ(hero->x, PLACE);
}

TEST_F(LoginReconnectTest, PlayerCanLogInAgainAfterAFailedConnection)
{
	openLogin();
	server().shutDown();
	typeText(ACCOUNT);
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::ConnectFailed));

	// Closing the alert declines another attempt and leads back to the login screen. The account
	// is still typed there, so the return key alone is enough afterwards.
	tapAlertButton("btnClose");
	EXPECT_TRUE(wait([] { return !isAlertActive() && !the<ScreenLock>().isLocked(); }));
	acceptConnections();
	pressKey("return");
	EXPECT_TRUE(reachesPhase(LoginPhase::Creating));
}

TEST_F(LoginReconnectTest, PlayerCanReconnectAfterAConnectionLossWhileEntering)
{
	createHero();
	openRoleChoice();
	pressKey("return");
	// Set only now, so that the login itself passes and the check can fail only after the loss.
	// The failure must not push aside the offer to reconnect, which is why the alert is compared
	// again after four seconds.
	the<GameCfg>().versionServer = OPERATOR; // the version check fails
	restartListening();
	ASSERT_TRUE(waitForAlert("login.disconnect_content"));
	tick(4);
	EXPECT_EQ(alertText(), text("login.disconnect_content")) << "another alert has replaced the offer to reconnect";

	the<GameCfg>().versionServer.clear();
	acceptReconnect();
	waitForRoleScreen(LoginPhase::Choosing);
	pressKey("return");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

// ---------------------------------------------------------------- refusals

TEST_F(LoginReconnectTest, RefusedReconnectOffersARestart)
{
	constexpr uint8_t REASON = 2;
	enterTown();
	// The refusal is prepared while the player is still in town, so it hits the login of the
	// reconnect. Its number ends up in the text's key: reason 2 gives login.scmd_10000_ret_2.
	refuseLogins(REASON);
	loseConnection();
	acceptReconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Refused));
	EXPECT_EQ(alertText(), text("login.scmd_10000_ret_2"));

	expectRestartAfterAlert();
	EXPECT_TRUE(the<Session>().account.empty());
}

TEST_F(LoginReconnectTest, GameRestartsIfTheRoleWasDeletedBeforeTheReconnect)
{
	enterTown();
	// The first reconnect tries to enter with the known role straight away and gets no reply. Only
	// the second attempt asks for the list of roles, and the empty list then shows that the role
	// is gone.
	server().ignoreMessage<EnterGame>();
	server().answer<RequestAccountHeroes>([](Line &, const RequestAccountHeroes &) { return AccountHeroes{}; });
	loseConnection();
	acceptReconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
	ASSERT_TRUE(waitForNoAnswerAlert());

	acceptReconnect();
	ASSERT_TRUE(waitForAlert("login.role_deleted"));
	expectRestartAfterAlert();
}

TEST_F(LoginReconnectTest, LoginElsewhereEndsTheFirstSession)
{
	enterTown();
	const auto hero = server().onlinePlayers()[0];
	// A bare connection stands in for the second device. Letting the same hero enter through it
	// makes the server end the first session.
	Line otherClient(the<Tcp>().open("", the<GameCfg>().port));
	server().enterGame(otherClient, hero, false);
	ASSERT_TRUE(wait([] { return isAlertActive(); }));
	tick(1); // the closed connection must not replace this alert
	EXPECT_EQ(alertText(), "您的账号已在另一台设备上登录。");

	expectRestartAfterAlert();
	hero->line = nullptr; // the other client ends with this test
}

// ---------------------------------------------------------------- a connection that doesn't answer any more

TEST_F(LoginReconnectTest, ReconnectToASlowServerKeepsTheRole)
{
	enterTown();
	const ObjId role = player().id;
	Line *connection = nullptr;
	server().ignoreMessage<EnterGame>();
	// The handler only remembers the connection and returns nothing, so the request stays open
	// until the test replies to it.
	server().answer<RequestAccountHeroes>([&](Line &line, const RequestAccountHeroes &) { connection = &line; });
	loseConnection();
	// The order matters: the first retry enters with the known role, and only after its timeout
	// does the next one list the roles.
	for(const LoginPhase phaseWithoutReply : {LoginPhase::Entering, LoginPhase::ListingRoles}) {
		acceptReconnect();
		ASSERT_TRUE(reachesPhase(phaseWithoutReply));
		ASSERT_TRUE(waitForNoAnswerAlert());
	}

	// The late list contains the role that was playing before, so the client should enter with it
	// without asking the player.
	connection->send(AccountHeroes{{{.player_id = role}}});
	EXPECT_TRUE(reachesPhase(LoginPhase::Entering)) << "the client doesn't enter with the same role";
}

TEST_F(LoginReconnectTest, MissingHeartbeatsCountAsALostConnection)
{
	constexpr double MAX_SECONDS = 301; // usually 100, but a message at midnight can delay it
	enterTown();
	server().ignoreMessage<SendHeartbeat>();
	EXPECT_TRUE(reachesPhase(LoginPhase::Lost, MAX_SECONDS));
	// The client closes the silent connection itself and logs this once.
	ASSERT_EQ(errors.size(), 1u);
	EXPECT_NE(errors[0].find("silent"), std::string::npos);
	errors.clear();
}

// A second timer would send more.
TEST_F(LoginReconnectTest, HeartbeatsAreSentAsOftenAsBeforeTheReconnect)
{
	constexpr int HEARTBEAT_SECONDS = 20, HEARTBEATS = 3;
	enterTown();
	loseConnection();
	acceptReconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Playing));

	const int heartbeatsBefore = server().countReceived<SendHeartbeat>();
	// 3 * 20 + 1 = 61 seconds leave room for the third heartbeat. With a second timer there would
	// be about six.
	tick(HEARTBEATS * HEARTBEAT_SECONDS + 1);
	EXPECT_EQ(server().countReceived<SendHeartbeat>(), heartbeatsBefore + HEARTBEATS);
}

// ---------------------------------------------------------------- the offer to reconnect

TEST_F(LoginReconnectTest, ReconnectIsOfferedAgainAfterAnAlertAboutTheFight)
{
	enterTown();
	enterBarrier(BARRIER);
	// The unanswered request leaves a retry alert pending, which then appears on top of the offer
	// to reconnect. Answering it must bring the offer back, or the player would be stuck without a
	// connection.
	server().ignoreMessage<LeaveDungeon>();
	the<SceneController>().leaveDungeon(); // without a reply, an alert offers a retry after some seconds
	loseConnection();
	ASSERT_TRUE(waitForAlert("dungeon.retry_leave_dungeon", 15));
	tapAlertButton("btnOk");
	EXPECT_TRUE(waitForAlert("login.disconnect_content"));
}

TEST_F(LoginReconnectTest, FailedVersionCheckIsReportedAgainAfterAnotherAlert)
{
	enterTown();
	loseConnection();
	the<GameCfg>().versionServer = OPERATOR; // the version check fails
	acceptReconnect();
	ASSERT_TRUE(waitForAlert("login.check_resource_fail"));
	// An unrelated alert takes the place of the report. Once it is closed, the report must return,
	// because the reconnect can be repeated only from there.
	showAlert(AlertOK{.content = "?", .inFights = true});
	ASSERT_EQ(alertText(), "?");
	tapAlertButton("btnOk");
	EXPECT_TRUE(waitForAlert("login.check_resource_fail"));

	the<GameCfg>().versionServer.clear();
	tapAlertButton("btnOk");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

// ---------------------------------------------------------------- interrupted fights

// After a lost connection or a restart of the game, the player is in town, with the progress that the server has
// recorded.
class LoginAfterFightTest : public LoginReconnectTest {
protected:
	// Plays until this moment in a fight, once for each kind of interruption.
	void expectTownAfterInterruption(const std::function<void()> &reachMoment, int recordedStars)
	{
		// The name serves as the account too, so each interruption starts with a fresh role and
		// can't see the stars of the previous one.
		const struct {
			const char *name;
			std::function<void(const std::string &account)> interrupt;
		} interruptions[] = {{"connection lost",
							  [this](const std::string &) {
								  loseConnection();
								  acceptReconnect();
							  }},
							 {"game restarted", [this](const std::string &account) {
								  restartGame();
								  openRoleChoice(account);
								  pressKey("return");
							  }}};
		for(auto &interruption : interruptions) {
			SCOPED_TRACE(interruption.name);
			enterTown(interruption.name);
			reachLevelTwo();
			enterBarrier(BARRIER);
			reachMoment();
			interruption.interrupt(interruption.name);
			ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
			// The phase Playing is reached before the town has been entered, so the scene is
			// awaited separately.
			ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));

			expectNoOpenScreens();
			EXPECT_EQ(the<DungeonController>().getCurBarrier(), 0);
			EXPECT_EQ(the<Campaign>().getBarrierInfo(BARRIER)->evaluation, recordedStars);
			expectHeroCanWalk();
			// The next round logs in from the start and needs a client without a session.
			restartGame();
		}
	}
	void showResult()
	{
		the<DungeonController>().prefinishInfo();
		DungeonResultUI::showDlg();
		tick(6); // until the stars have appeared
	}

private:
	// The victory of a hero at level 1 would be recorded as soon as its result opens.
	void reachLevelTwo()
	{
		// The experience is given on the server, so the client learns its new level only some
		// frames later.
		giveRewards(player(), {{RewardType::eExp, 100, 0}});
		ASSERT_TRUE(wait([] { return the<RoleController>().get_lv() == 2; }));
	}
	void restartGame()
	{
		the<GameMgr>().reset();
		tick();
	}
	void expectNoOpenScreens()
	{
		// Screens that open late get two seconds to show up before the check.
		tick(2);
		for(const Dialog *open : the<UIMgr>().getShowingDlgs())
			EXPECT_EQ(open->owner.get(), WelfareUI::getInstance()) << "only the welfare screen may open by itself";
		closeTownDialogs();
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		EXPECT_FALSE(isAlertActive());
	}
	void expectHeroCanWalk()
	{
		constexpr float MIN_DISTANCE = 50;
		// Shows that input reaches the hero again: a leftover lock or a fight that still counts as
		// running could leave him standing.
		const float oldX = the<Game>().getMainRole()->position().x;
		the<Input>().keyDown("d");
		tick(0.5);
		the<Input>().keyUp("d");
		EXPECT_GT(the<Game>().getMainRole()->position().x, oldX + MIN_DISTANCE);
	}
};

TEST_F(LoginAfterFightTest, PlayerIsInTownAfterAnInterruptedFight)
{
	// Nothing happens in the fight before it is interrupted, so no stars may be recorded.
	expectTownAfterInterruption([] {}, 0);
}

TEST_F(LoginAfterFightTest, PlayerIsInTownAfterAnInterruptedFightThatTheServerRuns)
{
	constexpr int TEAM_DUNGEON = 5005001;
	const auto enterTeamDungeon = [this] {
		the<SceneController>().enterScene(TEAM_DUNGEON);
		// The scene's number alone doesn't show that entering is finished. Both conditions
		// together make sure that the interruption hits a running fight.
		ASSERT_TRUE(
			wait([] { return the<Game>().getSceneID() == TEAM_DUNGEON && the<SceneEntry>().isEnterSceneCompleted(); }));
		tick(1);
	};
	expectTownAfterInterruption(enterTeamDungeon, 0);
}

TEST_F(LoginAfterFightTest, VictoryIsLostIfItsResultIsInterrupted)
{
	// The result is on the screen, but the player hasn't confirmed it, so the server knows of no
	// victory yet.
	expectTownAfterInterruption([this] { showResult(); }, 0);
}

TEST_F(LoginAfterFightTest, VictoryIsRecordedBeforeThePlayerDrawsCards)
{
	constexpr int STARS = 3;
	const auto drawCards = [this] {
		showResult();
		// Continuing from the result is the step that records the victory. The same fight
		// therefore counts 3 stars here, but 0 when it is interrupted one step earlier.
		tap("btnContinue");
		ASSERT_TRUE(wait([] { return DungeonDrawUI::getBuiltInstance(); }));
		tick(2);
	};
	expectTownAfterInterruption(drawCards, STARS);
}
