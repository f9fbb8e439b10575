#include "AlertHand.h"
#include "MemoryHttp.h"
#include "PhoneRecorder.h"
#include "Shown.h"
#include "WindowPictureTest.h"
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "app/phone/PhoneCallbacks.h"
#include "config/GameCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/Input.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/login/ChooseRoleUI.h"
#include "features/login/ChooseServerUI.h"
#include "features/login/CreationUI.h"
#include "features/login/LoginController.h"
#include "features/login/LoginEvents.h"
#include "features/login/LoginUI.h"
#include "features/reward/WelfareUI.h"
#include "features/role/RoleController.h"
#include "features/system/WebNoticeUI.h"
#include "gameserver/OperatorSite.h"
#include "gameserver/Progress.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_15.h"
#include "scene/Game.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
template <class Screen> void showOnStage()
{
	the<Theatre>().stage()->addNew<Screen>();
}
const Shown login(showOnStage<LoginUI>), creation(showOnStage<CreationUI>);
const Shown choice([] {
	the<Session>().roles = {{.player_id = ObjId(1), .career = Career::eSpear, .gender = GenderType::Male}};
	showOnStage<ChooseRoleUI>();
});
const Shown notice([] { WebNoticeUI::showDlg(""); });
const Shown servers([] {
	ChooseServerUI::showDlg(
		std::make_shared<ServerList>(*parseServerList(OperatorSite(1).answer("/login_info.php").body)));
});

bool isTextVisible(const Node &parent, const std::string &wanted)
{
	for(Node *child : parent.children()) {
		if(!child->visible())
			continue;
		const auto *label = dynamic_cast<Label *>(child);
		if((label && label->text() == wanted) || isTextVisible(*child, wanted))
			return true;
	}
	return false;
}

// Logs in as a player would. The operator's web pages are answered from memory.
template <class Base> class LoginSteps : public Base {
protected:
	template <class... Args> explicit LoginSteps(Args &&...args) : Base(std::forward<Args>(args)...)
	{
		http->respond = [this](const HttpRequest &request) {
			const auto page = site.answer(request.url.substr(request.url.find('/', 8)), request.post);
			return HttpAnswer{page.status, 0, page.body};
		};
	}

	void openLogin()
	{
		Runtime::current()->provide<Http>(http);
		the<GameCfg>().loginInfoServer = "http://operator";
		the<GameCfg>().loadAllTablesAtOnce();
		the<GameMgr>().gotoLoginScene();
		this->tick(1);
	}
	void pressKey(const std::string &key)
	{
		the<Input>().keyDown(key);
		the<Input>().keyUp(key);
		this->tick(0.1);
	}
	void typeText(const std::string &text)
	{
		the<Input>().typeText(text);
		this->tick(0.1);
	}

	// Logs in with an account that has no role yet.
	void openRoleCreation()
	{
		openLogin();
		typeText("me");
		pressKey("return");
		ASSERT_TRUE(reachesPhase(LoginPhase::Creating));
		this->tick(0.5);
	}

	// Logs in with an account that has a role, and enters the town.
	void enterTown(const std::string &name = "影")
	{
		account = name == "影" ? "me" : name;
		this->server().createRole(account, name, Career::eSword, GenderType::Female);
		chooseRole();
		ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
		this->tick(1);
	}
	void chooseRole()
	{
		openLogin();
		typeText(account);
		pressKey("return");
		ASSERT_TRUE(reachesPhase(LoginPhase::Choosing));
		this->tick(0.5);
		pressKey("return");
	}

	bool reachesPhase(LoginPhase phase, double seconds = 10)
	{
		return this->wait([phase] { return the<Session>().phase == phase; }, seconds);
	}
	bool isMessageVisible(const std::string &key) { return isTextVisible(*the<Theatre>().stage(), text(key)); }
	bool seesNoAnswerAlert()
	{
		return this->wait([] { return alertText() == text("login.no_answer"); }, 16);
	}

	std::shared_ptr<MemoryHttp> http = std::make_shared<MemoryHttp>();
	OperatorSite site{8080};
	std::string account;
};
using LoginTest = LoginSteps<GameTest>;

// Keeps the request until the test answers it.
struct DelayedHttp : Http {
	HttpRequest pendingRequest;
	void perform(HttpRequest request) override { pendingRequest = std::move(request); }
};

// From now on the server refuses every login. It encrypts the refusal, as it does with every reply to a login.
void refuseLogins(GameServer &server, uint8_t reason)
{
	server.answer<LogIn>([&server, reason](Line &line, const LogIn &request) {
		line.startEncryption(request.account + server.encryptionKeySuffix());
		return LoggedIn{reason};
	});
}
}

TEST_F(LoginTest, NewPlayerCanEnterWithKeyboardOnly)
{
	openLogin();
	pressKey("return"); // too early: the client asks for an account name and focuses its field
	typeText(" 灯 ");
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));
	const auto login = server().lastReceived<LogIn>();
	EXPECT_EQ(login->account, "灯");
	EXPECT_EQ(login->sn, 1);

	tick(0.5);
	pressKey("down");
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
	const auto creation = server().lastReceived<CreateHero>();
	const auto player = server().findPlayerByName(creation->name);
	ASSERT_TRUE(player);
	EXPECT_EQ(server().lastReceived<EnterGame>()->playerid, player->id);
	EXPECT_EQ(the<RoleController>().get_name(), creation->name);
	// Later events may have followed, since the first fight begins at once.
	EXPECT_GE(server().lastReceived<ReportNewPlayerStep>()->event, LogEventType::eRoleCreated);

	tick(0.5);
	EXPECT_EQ(server().countReceived<RequestWornEquipment>() + server().countReceived<RequestUnreadMailCount>() +
				  server().countReceived<RequestSlotLottery>(),
			  3);
	EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); })); // unlocked once the first fight has begun
}

// Measured from the start of the program, including its opening screens.
TEST_F(LoginTest, LoginWithExistingCharacterTakesLessThanFifteenSeconds)
{
	server().createRole("me", "影", Career::eSpear, GenderType::Male);
	double secondsPassed = 0;
	const auto tickUntil = [&](const std::function<bool()> &condition) {
		while(secondsPassed < 60 && !condition()) {
			tick();
			secondsPassed += 1 / 30.0;
		}
	};

	tickUntil([] { return the<Input>().isTyping(); });
	typeText("me");
	pressKey("return");
	tickUntil([] { return ChooseRoleUI::isOpen(); });
	tick(0.5);
	pressKey("return");
	tickUntil([] { return the<Session>().phase == LoginPhase::Playing; });
	EXPECT_LT(secondsPassed, 15);
}

TEST_F(LoginTest, RefusedLoginShowsReasonAndCanBeRepeated)
{
	openLogin();
	typeText("me");
	for(const uint8_t reason : {1, 2, 3, 4, 5}) {
		refuseLogins(server(), reason);
		pressKey("return");
		EXPECT_TRUE(reachesPhase(LoginPhase::Refused));
		tick(0.3);
		EXPECT_TRUE(isMessageVisible("login.scmd_10000_ret_" + std::to_string(reason)));
		tick(6); // the screen lock times out
		EXPECT_FALSE(isAlertActive());
		EXPECT_FALSE(the<ScreenLock>().isLocked());
	}
}

TEST_F(LoginTest, RefusedReconnectOffersRestart)
{
	enterTown();
	refuseLogins(server(), 2);
	server().onlinePlayers()[0]->line->disconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Lost));

	tapAlertButton("btnOk");
	ASSERT_TRUE(reachesPhase(LoginPhase::Refused));
	EXPECT_EQ(alertText(), text("login.scmd_10000_ret_2"));

	const Runtime *oldRuntime = Runtime::current();
	tapAlertButton("btnOk");
	tick();
	EXPECT_NE(Runtime::current(), oldRuntime);
	EXPECT_TRUE(the<Session>().account.empty());
}

TEST_F(LoginTest, GameRestartsIfCharacterWasDeletedBeforeReconnect)
{
	enterTown();
	server().answer<EnterGame>([](Line &, const EnterGame &) {});
	server().answer<RequestAccountHeroes>([](Line &, const RequestAccountHeroes &) { return AccountHeroes{}; });
	server().onlinePlayers()[0]->line->disconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Lost));

	tapAlertButton("btnOk");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
	ASSERT_TRUE(seesNoAnswerAlert());

	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return alertText() == text("login.role_deleted"); }));
	const Runtime *oldRuntime = Runtime::current();
	tapAlertButton("btnOk");
	tick();
	EXPECT_NE(Runtime::current(), oldRuntime);
}

TEST_F(LoginTest, ReconnectToSlowServerKeepsTheCharacter)
{
	enterTown();
	const ObjId role = server().onlinePlayers()[0]->id;
	Line *connection = nullptr;
	server().answer<EnterGame>([](Line &, const EnterGame &) {});
	server().answer<RequestAccountHeroes>([&](Line &line, const RequestAccountHeroes &) { connection = &line; });
	server().onlinePlayers()[0]->line->disconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Lost));

	for(LoginPhase phaseWithoutReply : {LoginPhase::Entering, LoginPhase::ListingRoles}) {
		tapAlertButton("btnOk");
		ASSERT_TRUE(reachesPhase(phaseWithoutReply));
		ASSERT_TRUE(seesNoAnswerAlert());
	}

	connection->send(AccountHeroes{{{.player_id = role}}});
	EXPECT_TRUE(wait([] { return the<Session>().phase != LoginPhase::ListingRoles; }));
	EXPECT_EQ(the<Session>().phase, LoginPhase::Entering);
}

TEST_F(LoginTest, PlayerReturnsToSamePlaceAfterServerRestart)
{
	enterTown();
	const auto player = server().onlinePlayers()[0];
	player->x = 700;
	int lostConnections = 0;
	const auto subscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [&] { lostConnections++; });
	server().shutDown();
	ASSERT_TRUE(reachesPhase(LoginPhase::Lost));
	EXPECT_EQ(alertText(), text("login.disconnect_content"));

	tapAlertButton("btnOk");
	ASSERT_TRUE(reachesPhase(LoginPhase::ConnectFailed));
	EXPECT_EQ(alertText(), text("login.connect_failure_content"));

	server().restart(the<Tcp>().listen(the<GameCfg>().port));
	tapAlertButton("btnOk");
	ASSERT_TRUE(reachesPhase(LoginPhase::Playing));
	EXPECT_EQ(lostConnections, 1);
	EXPECT_EQ(server().countReceived<RequestAccountHeroes>(), 1)
		<< "the client reconnects without asking for the roles again";
	EXPECT_EQ(player->x, 700);

	const int heartbeatsBefore = server().countReceived<SendHeartbeat>();
	tick(61); // three heartbeats, one every 20 s; a second timer would send more
	EXPECT_EQ(server().countReceived<SendHeartbeat>(), heartbeatsBefore + 3);
}

// After a lost connection or a restart, the player is in town, with the progress that the server has recorded.
TEST_F(LoginTest, PlayerIsInTownAfterAnInterruptedFight)
{
	constexpr int BARRIER = 41000201;
	const struct {
		const char *name;
		std::function<void()> interrupt;
	} interruptions[] = {
		{"a lost line",
		 [&] {
			 server().onlinePlayers()[0]->line->disconnect();
			 ASSERT_TRUE(reachesPhase(LoginPhase::Lost));
			 tapAlertButton("btnOk");
		 }},
		{"a new start", // after closing the window
		 [&] {
			 the<GameMgr>().reset();
			 tick();
			 chooseRole();
		 }},
	};

	const auto openResult = [&] {
		the<DungeonController>().prefinishInfo();
		DungeonResultUI::showDlg();
		tick(6);
	};

	const struct {
		const char *name;
		std::function<void()> reach;
		int stars; // recorded by the server until then
	} moments[] = {
		{"in the fight", [] {}, 0},
		{"in a fight that the server runs",
		 [&] {
			 constexpr int TEAM_DUNGEON = 5005001;
			 the<SceneController>().enterScene(TEAM_DUNGEON);
			 ASSERT_TRUE(wait(
				 [] { return the<Game>().getSceneID() == TEAM_DUNGEON && the<SceneEntry>().isEnterSceneCompleted(); }));
			 tick(1);
		 },
		 0},
		{"at the result", openResult, 0},
		{"while cards are drawn",
		 [&] {
			 openResult();
			 tap("btnContinue");
			 ASSERT_TRUE(wait([] { return DungeonDrawUI::getBuiltInstance() != nullptr; }));
			 tick(2);
		 },
		 3},
	};
	for(auto &interruption : interruptions) {
		enterTown(interruption.name);
		giveRewards(*server().onlinePlayers()[0], {{RewardType::eExp, 100, 0}});
		for(auto &moment : moments) {
			SCOPED_TRACE(std::string(interruption.name) + ' ' + moment.name);
			enterBarrier(BARRIER);
			moment.reach();
			interruption.interrupt();
			ASSERT_TRUE(reachesPhase(LoginPhase::Playing));

			ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
			tick(2);
			for(Dialog *open : the<UIMgr>().getShowingDlgs())
				EXPECT_EQ(open->owner.get(), WelfareUI::getInstance()) << "only the welfare screen may open by itself";

			closeTownDialogs();
			EXPECT_FALSE(the<ScreenLock>().isLocked() || isAlertActive());
			EXPECT_EQ(the<DungeonController>().getCurBarrier(), 0);
			EXPECT_EQ(the<Campaign>().getBarrierInfo(BARRIER)->evaluation, moment.stars);

			const float oldX = the<Game>().getMainRole()->position().x;
			the<Input>().keyDown("d");
			tick(0.5);
			the<Input>().keyUp("d");
			EXPECT_GT(the<Game>().getMainRole()->position().x, oldX + 50);
		}

		the<GameMgr>().reset();
		tick();
	}
}

TEST_F(LoginTest, ReconnectIsOfferedAgainAfterAnotherAlert)
{
	enterTown();
	enterBarrier(41000201);
	server().ignoreMessage<LeaveDungeon>();
	the<SceneController>().leaveDungeon(); // without a reply, an alert offers a retry after some seconds
	server().onlinePlayers()[0]->line->disconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Lost));

	ASSERT_TRUE(wait([] { return alertText() == text("dungeon.retry_leave_dungeon"); }, 15));
	tapAlertButton("btnOk");
	tick(1);
	EXPECT_EQ(alertText(), text("login.disconnect_content"));

	the<GameCfg>().versionServer = "http://operator"; // has no version page, so the check fails
	tapAlertButton("btnOk");
	tick(1);
	showAlert(AlertOK{.inFights = true});
	tapAlertButton("btnOk");
	tick(1);
	EXPECT_EQ(alertText(), text("login.check_resource_fail"));

	the<GameCfg>().versionServer.clear();
	tapAlertButton("btnOk");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

TEST_F(LoginTest, PlayerCanLogInAgainAfterFailedConnection)
{
	openLogin();
	server().shutDown();
	typeText("me");
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::ConnectFailed));

	tapAlertButton("btnClose");
	tick(6);
	EXPECT_FALSE(isAlertActive() || the<ScreenLock>().isLocked());

	server().restart(the<Tcp>().listen(the<GameCfg>().port));
	pressKey("return");
	EXPECT_TRUE(reachesPhase(LoginPhase::Creating));
}

TEST_F(LoginTest, LoginElsewhereEndsTheFirstSession)
{
	enterTown();
	const auto player = server().onlinePlayers()[0];
	Line other(the<Tcp>().open("", the<GameCfg>().port));
	server().enterGame(other, player, false);
	ASSERT_TRUE(wait([] { return isAlertActive(); }));
	tick(1); // the closed connection must not replace this alert
	EXPECT_EQ(alertText(), "您的账号已在另一台设备上登录。");

	const Runtime *oldRuntime = Runtime::current();
	tapAlertButton("btnOk");
	tick();
	EXPECT_NE(Runtime::current(), oldRuntime);
	player->line = nullptr;
}

// The server stops answering at each step in turn. An alert offers to retry, which works once it answers again.
TEST_F(LoginTest, PlayerCanRetryWhenServerStopsAnswering)
{
	openLogin();
	typeText("me");
	server().ignoreMessage<LogIn>();
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::LoggingIn));
	ASSERT_TRUE(seesNoAnswerAlert());

	server().answer<LogIn>([this](Line &line, const LogIn &request) {
		line.account = request.account;
		line.startEncryption(request.account + server().encryptionKeySuffix());
		return LoggedIn{};
	});
	server().answer<EnterGame>([](Line &, const EnterGame &) {});
	tapAlertButton("btnOk");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));

	tick(0.5);
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
	ASSERT_TRUE(seesNoAnswerAlert());
	const auto me = server().rolesInAccount("me")[0];
	const auto losesConnectionWithoutScene = [&](bool sceneBeforeRole = false) {
		server().answer<EnterGame>([=](Line &line, const EnterGame &) {
			if(sceneBeforeRole)
				line.send(SceneEntered{.scene = TOWN});
			return me->role;
		});
		tapAlertButton("btnOk");
		return reachesPhase(LoginPhase::Playing) && reachesPhase(LoginPhase::Lost, 16);
	};

	ASSERT_TRUE(losesConnectionWithoutScene(true));
	EXPECT_EQ(errors.size(), 1u) << "no scene can be entered before the game has started";
	errors.clear();

	me->newcomer = false;
	server().answer<EnterGame>([=, this](Line &line, const EnterGame &) { server().enterGame(line, me, false); });
	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	tick(16);
	EXPECT_EQ(the<Session>().phase, LoginPhase::Playing);

	me->line->disconnect();
	ASSERT_TRUE(reachesPhase(LoginPhase::Lost));
	EXPECT_TRUE(losesConnectionWithoutScene()) << "the connection counts as lost if the server names no scene";
}

TEST_F(LoginTest, PlayerCanEnterDespiteLateReplies)
{
	const auto me = server().createRole("me", "影", Career::eSword, GenderType::Female);
	Line *connection = nullptr;
	server().answer<LogIn>([&](Line &line, const LogIn &request) {
		connection = &line;
		line.account = request.account;
		line.startEncryption(request.account + server().encryptionKeySuffix());
	});
	server().answer<EnterGame>([](Line &, const EnterGame &) {});
	openLogin();
	typeText("me");
	pressKey("return");
	ASSERT_TRUE(seesNoAnswerAlert());

	tick(60);
	connection->send(LoggedIn{});
	ASSERT_TRUE(reachesPhase(LoginPhase::Choosing));

	tick(1);
	EXPECT_FALSE(isAlertActive());
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));

	tick(40);
	server().enterGame(*connection, me, false);
	ASSERT_TRUE(reachesPhase(LoginPhase::Playing));

	tick(1);
	EXPECT_FALSE(isAlertActive());
}

TEST_F(LoginTest, CharacterCanBeChosenAgainWhenServerIsSilent)
{
	server().createRole("me", "影", Career::eSword, GenderType::Female);
	server().ignoreMessage<EnterGame>();
	openLogin();
	typeText("me");
	pressKey("return");
	ASSERT_TRUE(wait([] { return ChooseRoleUI::isOpen(); }));
	tick(0.5);
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));

	tick(16);
	EXPECT_FALSE(isAlertActive());

	pressKey("return");
	ASSERT_TRUE(wait([this] { return server().countReceived<EnterGame>() == 2; }));
	ASSERT_TRUE(seesNoAnswerAlert()) << "the player can't log in on this connection";
}

TEST_F(LoginTest, OnlyTheLastChosenCharacterEntersASlowServer)
{
	account = "me";
	const auto first = server().createRole(account, "影", Career::eSword, GenderType::Female);
	server().createRole(account, "光", Career::eSpear, GenderType::Male);
	int loginOfFirstRole = 0; // the number of the login that chose the first role
	server().answer<EnterGame>([&](Line &line, const EnterGame &request) {
		const int loginCount = server().countReceived<LogIn>();
		if(request.playerid == first->id) {
			loginOfFirstRole = loginCount; // answered together with the next request
			return;
		}

		if(loginOfFirstRole == loginCount)
			server().enterGame(line, first, false);
		server().enterGame(line, server().rolesInAccount(account).back(), false);
	});
	for(const char *roleButton : {"menuItem2", "menuItem3"}) { // the second role, then a new one
		chooseRole();
		ASSERT_TRUE(reachesPhase(LoginPhase::Entering));

		tick(16);
		std::vector<std::string> enteredNames;
		the<EventDispatcher>().addListener("ON_ROLE_INFO",
										   [&] { enteredNames.push_back(the<RoleController>().get_name()); });
		tap(roleButton);
		tick(0.5);
		pressKey("return");
		ASSERT_TRUE(reachesPhase(LoginPhase::Playing));

		tick(3);
		EXPECT_EQ(enteredNames, std::vector{server().rolesInAccount(account).back()->role.ga.name}) << roleButton;
		the<GameMgr>().reset();
		tick();
	}
}

// The server's notices to all players may arrive while the player still chooses a role.
TEST_F(LoginTest, NoticeDuringCharacterSelectionDoesNotBlockLaterNotices)
{
	server().createRole("me", "影", Career::eSword, GenderType::Female);
	account = "me";
	openLogin();
	typeText(account);
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Choosing));

	tick(0.5);
	the<GameSocket>().dispatchMessage(ServerNotice{2, "早"});
	pressKey("return");
	EXPECT_TRUE(wait([this] { return findVisibleNode("nodeNotice"); }, 20))
		<< "the early notice shows once the player is in town";
	EXPECT_TRUE(wait([this] { return !findVisibleNode("nodeNotice"); }, 20));

	the<GameSocket>().dispatchMessage(ServerNotice{2, "晚"});
	EXPECT_TRUE(findVisibleNode("nodeNotice"));
}

TEST_F(LoginTest, PlayerCanReconnectAfterConnectionLossWhileEntering)
{
	account = "me";
	server().createRole(account, "影", Career::eSword, GenderType::Female);
	chooseRole();
	the<GameCfg>().versionServer = "http://operator"; // has no version page, so the check fails
	server().shutDown();
	server().restart(the<Tcp>().listen(the<GameCfg>().port));
	tick(4);
	EXPECT_EQ(alertText(), text("login.disconnect_content")) << "no other alert replaces the offer to reconnect";

	the<GameCfg>().versionServer.clear();
	tapAlertButton("btnOk");
	ASSERT_TRUE(reachesPhase(LoginPhase::Choosing));

	tick(0.5);
	pressKey("return");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

TEST_F(LoginTest, RepeatedCharacterCreationDoesNotPreventReconnect)
{
	openRoleCreation();
	server().ignoreMessage<CreateHero>();
	pressKey("return");
	tick(11); // the screen lock has timed out
	pressKey("return");
	ASSERT_TRUE(seesNoAnswerAlert());

	const auto delayedHttp = std::make_shared<DelayedHttp>();
	Runtime::current()->provide<Http>(delayedHttp);
	the<GameCfg>().versionServer = "http://operator";
	tapAlertButton("btnOk");
	tick(11);
	pressKey("return"); // while the resources are still being checked
	EXPECT_EQ(server().countReceived<CreateHero>(), 2) << "nothing is sent on the abandoned connection";

	delayedHttp->pendingRequest.complete(
		{.status = 200, .body = "return {revision=\"" + the<BootRecord>().filesinfo.revision + "\"}"});
	EXPECT_TRUE(wait([this] { return server().countReceived<RequestAccountHeroes>() == 2; }));
}

TEST_F(LoginTest, LateVersionCheckDoesNotInterruptANewLogin)
{
	openLogin();
	typeText("me");
	server().ignoreMessage<LogIn>();
	pressKey("return");
	ASSERT_TRUE(seesNoAnswerAlert());

	const auto delayedHttp = std::make_shared<DelayedHttp>();
	Runtime::current()->provide<Http>(delayedHttp);
	the<GameCfg>().versionServer = "http://operator";
	tapAlertButton("btnOk");
	tick(11); // the screen lock has timed out
	pressKey("return");
	ASSERT_TRUE(wait([this] { return server().countReceived<LogIn>() == 2; }));
	delayedHttp->pendingRequest.complete(
		{.status = 200, .body = "return {revision=\"" + the<BootRecord>().filesinfo.revision + "\"}"});
	tick(2);
	EXPECT_EQ(server().countReceived<LogIn>(), 2);
}

TEST_F(LoginTest, NewCharacterIsCreatedOnlyOnceWhenServerIsSlow)
{
	openRoleCreation();
	server().ignoreMessage<RequestAccountHeroes>();
	server().ignoreMessage<EnterGame>();
	pressKey("return");
	for(const LoginPhase phaseWithoutReply : {LoginPhase::Entering, LoginPhase::ListingRoles}) {
		ASSERT_TRUE(reachesPhase(phaseWithoutReply));
		tick(11);
		pressKey("return");
		EXPECT_EQ(server().countReceived<CreateHero>(), 1) << int(phaseWithoutReply);
		ASSERT_TRUE(seesNoAnswerAlert());
		tapAlertButton("btnOk");
	}
}

TEST_F(LoginTest, NewCharacterIsListedAfterLoggingInAgain)
{
	openRoleCreation();
	server().ignoreMessage<EnterGame>();
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Entering));
	ASSERT_TRUE(seesNoAnswerAlert());

	Runtime::current()->provide<Http>(std::make_shared<DelayedHttp>());
	the<GameCfg>().versionServer = "http://operator";
	tapAlertButton("btnOk");
	tick(11);
	pressKey("escape"); // while the resources are still being checked
	tick(1);
	Runtime::current()->provide<Http>(http);
	typeText("me");
	pressKey("return");
	EXPECT_TRUE(reachesPhase(LoginPhase::Choosing)) << alertText();
}

TEST_F(LoginTest, MissingHeartbeatCountsAsLostConnection)
{
	enterTown();
	server().ignoreMessage<SendHeartbeat>();
	EXPECT_TRUE(reachesPhase(LoginPhase::Lost, 301)); // usually within 100 s, but a message at midnight can delay it
	ASSERT_EQ(errors.size(), 1u);
	EXPECT_NE(errors[0].find("silent"), std::string::npos);
	errors.clear();
}

TEST_F(LoginTest, RefusedCharacterNameCanBeCorrected)
{
	server().createRole("other", "影", Career::eSword, GenderType::Female);
	openRoleCreation();
	auto &nameBox = *the<Theatre>().stage()->find<EditBox>("editName");
	for(auto [name, message] : {std::pair{"  ", "create_role.role_name_empty"},
								{"一二三四五六七", "create_role.role_name_too_long"},
								{" 影 ", "login.create_account.ret_1"}}) {
		nameBox.setText(name);
		pressKey("return");
		tick(0.3);
		EXPECT_TRUE(isMessageVisible(message)) << name;
		EXPECT_FALSE(the<ScreenLock>().isLocked());
		EXPECT_EQ(nameBox.text(), name);
	}
	EXPECT_EQ(server().countReceived<CreateHero>(), 1);

	nameBox.setText("一二三四五六");
	pressKey("return");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

TEST_F(LoginTest, PlayerCanGoBackAndUseAnotherAccount)
{
	openRoleCreation();
	pressKey("escape");
	tick(1);
	EXPECT_EQ(the<Session>().phase, LoginPhase::Idle);
	EXPECT_FALSE(isAlertActive());
	typeText("you");
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));
	EXPECT_EQ(server().lastReceived<LogIn>()->account, "you");
}

// ---------------------------------------------------------------- a store's account

TEST_F(LoginTest, StoreAccountSeesItsServersAndADailyNotice)
{
	const auto phone = std::make_shared<PhoneRecorder>(TargetPlatform::android);
	Runtime::current()->provide<NativeLayer>(phone);
	the<GameCfg>().platform = "store";
	the<GameCfg>().edit_account_enabled = false;
	openLogin();
	EXPECT_EQ(phone->takeCalls().back(), "sdk_enterGame");

	handlePhoneEvent("platform_sdk_enterGameFailedCallback");
	tapAlertButton("btnOk");
	EXPECT_EQ(phone->takeCalls(), std::vector<std::string>{"sdk_enterGame"});

	for(int i = 0; i < 2; i++) {
		handlePhoneEvent("platform_sdk_enterGameSuccessCallback", {"7^灯^secret^17"});
		tick(0.5);
	}

	EXPECT_EQ(http->requests.size(), 1u) << "the server list is requested only once for the same account";
	EXPECT_EQ(phone->takeCalls()[0], "query_anti_addiction_state '7'");
	EXPECT_TRUE(isTextVisible(*the<Theatre>().stage(), "灯"));
	EXPECT_TRUE(isTextVisible(*the<Theatre>().stage(), "31区 灯影城 (空闲)"))
		<< "the account's last server is preselected";
	ASSERT_TRUE(WebNoticeUI::getBuiltInstance());

	WebNoticeUI::closeDlg();
	tick(0.5);

	the<WallClock>().setTime(Weather().startTime); // a day in November
	const int now = the<WallClock>().now(), day = 24 * 3600;
	for(auto [lastShown, isDue] : {std::pair{0, true}, {now, false}, {now - day, true}, {now - 31 * day, false}}) {
		the<Session>().noticeShown = false;
		the<KeyValueStore>().setInt(LoginUI::WEB_NOTICE_TIME, lastShown);
		LoginUI::current()->showWebNotice();
		// Only the day of the month is compared, and 31 days ago it was the same.
		EXPECT_EQ(WebNoticeUI::getInstance() != nullptr, isDue) << now - lastShown;
		WebNoticeUI::closeDlg();
		tick(0.5);
	}

	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));
	const auto login = server().lastReceived<LogIn>();
	EXPECT_EQ(login->account, "store_7");
	EXPECT_EQ(login->pass, "secret");
	EXPECT_EQ(login->sn, 31);
}

// ---------------------------------------------------------------- the servers

TEST_F(LoginTest, PlayerCanChooseAServer)
{
	openLogin();
	typeText("me");
	tap("ttfZoneInfo");
	ASSERT_TRUE(wait([] { return ChooseServerUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(the<LoginController>().get_login_sn(), 39) << "the first recommended server is preselected";
	EXPECT_EQ(findList("nodeAllServerGroup").get_total_cell(), 4);

	tapRow("nodeHistoryGroup", 1);
	tapRow("nodeAllServerGroup", 2);
	int selectedCount = 0;
	for(const char *list : {"nodeAllServerGroup", "nodeRecommendGroup", "nodeHistoryGroup"})
		for(int i = 1; i <= findList(list).get_total_cell(); i++)
			if(findList(list).get_item(i)->layout().node("selectedBox").visible())
				selectedCount++;
	EXPECT_EQ(selectedCount, 1) << "only one group is selected in all three lists";

	tapRow("nodeServers", 4); // under maintenance
	EXPECT_EQ(the<LoginController>().get_login_sn(), 24);
	pressKey("return");
	EXPECT_EQ(alertText(), text("login.server_under_maintain"));

	tapAlertButton("btnOk"); // requests the server list again
	tick(0.3);
	tapRow("nodeAllServerGroup", 2);
	tapRow("nodeServers", 1);
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));
	EXPECT_EQ(server().lastReceived<LogIn>()->sn, 21);
	EXPECT_EQ(the<RoleController>().getServerName(), "21区 灯影城");

	tick(0.5);
	EXPECT_FALSE(ChooseServerUI::getInstance());
}

TEST_F(LoginTest, RepeatedKeyPressesDoNotPreventLogin)
{
	openLogin();
	typeText("me");
	tap("ttfZoneInfo");
	ASSERT_TRUE(wait([] { return ChooseServerUI::getBuiltInstance(); }));
	setLatency(0.4);
	for(int taps = 0; taps < 4 && ChooseServerUI::getBuiltInstance(); taps++) {
		pressKey("return");
		tick(0.8);
	}

	EXPECT_EQ(the<Session>().phase, LoginPhase::Creating);
	EXPECT_EQ(server().countReceived<LogIn>(), 1);
}

TEST_F(LoginTest, RepeatedLoginTapNeitherCreatesNorChoosesACharacter)
{
	setLatency(0); // no latency: the next tap comes before the player has seen the new screen
	const float scale = the<GameMgr>().getScaleFactor();
	// The right end of the login button. The next screens have their button to create or choose a role there.
	const Vec2 button{the<Theatre>().visibleSize().width / 2 + 382 * scale, 60 * scale};
	server().createRole("you", "影", Career::eSword, GenderType::Female);
	openLogin();
	for(auto [account, next] : {std::pair("me", LoginPhase::Creating), {"you", LoginPhase::Choosing}}) {
		typeText(account);
		tap(button);
		ASSERT_TRUE(reachesPhase(next));

		pressKey("return"); // ignored while the screen fades in
		tick(GameMgr::FADE);
		tap(button);
		EXPECT_FALSE(wait([next] { return the<Session>().phase != next; }, 4)) << account;
		EXPECT_EQ(server().countReceived<CreateHero>(), 0);

		pressKey("escape");
		tick(1);
	}

	tap("btnEnter");
	EXPECT_TRUE(reachesPhase(LoginPhase::Playing));
}

TEST_F(LoginTest, FailedServerListCanBeRequestedAgain)
{
	openLogin();
	typeText("me");
	for(const OperatorSite::Page &badPage : {OperatorSite::Page{0}, {500}, {200, "<html>"}}) {
		site.replacedPages["/login_info.php"] = badPage;
		tap("ttfZoneInfo");
		tick(0.2);
		EXPECT_EQ(alertText(), text("login.retry_get_login_info")) << badPage.status << badPage.body;

		site.replacedPages.clear();
		tapAlertButton("btnOk");
		tick(0.5);
		EXPECT_TRUE(ChooseServerUI::getBuiltInstance());

		ChooseServerUI::closeDlg();
		tick(0.5);
		// Each account has its own server list.
		auto &accountBox = *the<Theatre>().stage()->find<EditBox>("editAccount");
		accountBox.setText("me" + std::to_string(badPage.status));
	}
}

TEST(ServerList, RejectsInvalidLists)
{
	const Runtime run;
	const std::string good = "sn=1,name='a',state=0,host='h',port=1";
	const auto parseList = [&](const std::string &recent, const std::string &recommend, const std::string &seventh) {
		return parseServerList("return {recent={" + recent + "}, recommend={" + recommend + "}, servers={[7]={" +
							   seventh + "}, [8]={" + good + "}}} -- the end");
	};

	EXPECT_EQ(parseList("5, 8, 7", "", good)->getDefaultServer().sn, 1);
	EXPECT_EQ(parseList("5, 8, 7", "", good)->recent, (std::vector{8, 7}))
		<< "recent servers that no longer exist are left out";
	EXPECT_TRUE(parseList("", "7", good)->servers.at(7).is_recommend);
	EXPECT_FALSE(parseList("5", "", good)) << "a list without a default server is invalid";
	EXPECT_FALSE(parseList("8", "5", good));

	for(const char *bad : {"", "sn=1,name='a',state=4,host='h',port=1", "sn=1,name='a',state=0,host='h',port=0",
						   "sn=1,name='a',state=0,host='h',port=65536", "sn=1.5,name='a',state=0,host='h',port=1",
						   "sn='1',name='a',state=0,host='h',port=1", "sn=1,name='a',state=0,host=7,port=1"})
		EXPECT_FALSE(parseList("8", "8", bad)) << bad;
	for(const char *bad : {"", "return 5", "return {recent={1}}", "return os.exit()", "return {} return {}"})
		EXPECT_FALSE(parseServerList(bad)) << bad;
}

TEST(ServerList, GroupsServersByTensNewestFirst)
{
	const Runtime run;
	ServerList list;
	for(int id = 1; id <= 25; id++)
		list.servers[id] = {};
	const auto groups = groupServersByTens(list);
	ASSERT_EQ(groups.size(), 3u);
	EXPECT_EQ(groups[0].name, "21-30");
	EXPECT_EQ(groups[0].zone_list, (std::vector{21, 22, 23, 24, 25}));
	EXPECT_EQ(groups[2].name, "1-10");
}

// ---------------------------------------------------------------- appearance

namespace {
class LoginPictureTest : public LoginSteps<WindowPictureTest> {
protected:
	void pictureLogin(const std::string &name) { savePictureWithWidth("login_" + name); }
};
INSTANTIATE_TEST_SUITE_P(Windows, LoginPictureTest, testing::ValuesIn(windowSizes({{960, 640}, {1024, 768}})));
}

TEST_P(LoginPictureTest, ScreensFromLoginToGame)
{
	openLogin();
	typeText("灯影");
	pictureLogin("account");
	tap("ttfZoneInfo");
	tick(0.7);
	pictureLogin("servers");
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));

	pressKey("up");
	pressKey("up");
	for(int career : {1, 2, 3}) {
		tick(1);
		pictureLogin("make_" + std::to_string(career));
		pressKey("down");
	}

	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Playing));

	the<GameMgr>().reset();
	tick();
	server().createRole("灯下", "凌霜", Career::eSpear, GenderType::Male)->role.ga.lv = 42;
	server().createRole("灯下", "燕小七", Career::eSword, GenderType::Female)->role.ga.lv = 18;
	openLogin();
	typeText("灯下");
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Choosing));

	tick(1);
	pictureLogin("roles");
	pressKey("down");
	tick(1);
	pictureLogin("roles_second");
	pressKey("return");
	tick(0.2);
	pictureLogin("enter");
}
