/*
 * Runs a client and a game server in one process, frame by frame. Network time, wall clock and
 * client advance together in runFrame, on which tick, wait and tap are built. The callback given
 * to the client connects it to the server and collects logged errors, which the destructor turns
 * into test failures. The helpers for dialogs and lists look up nodes by name in what is showing
 * at that moment, so their results hold only until the screen changes.
 */
#include "GameTest.h"
#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Controls.h"
#include "engine/FileSystem.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "engine/Window.h"
#include "features/dungeon/DungeonController.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "gameserver/MemoryTcp.h"
#include "gameserver/RoleFile.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/SceneEntry.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
// Searches depth first and returns the first match. An invisible node hides its whole subtree from
// the search; the parent itself is not checked.
Node *findVisibleBelow(Node &parent, const std::string &name)
{
	for(Node *child : parent.children()) {
		if(!child->visible())
			continue;
		if(child->name == name)
			return child;
		if(Node *below = findVisibleBelow(*child, name))
			return below;
	}
	return nullptr;
}

// Connects a restarted client to the server, which has kept running.
void connectTo(const std::shared_ptr<GameServer> &server)
{
	auto &network = Runtime::current()->provide<Tcp>(std::make_shared<MemoryTcp>());
	server->restart(network.listen(the<GameCfg>().port));
	// The callback holds a raw pointer, so that it doesn't keep the server alive by itself.
	the<Theatre>().callEveryTick(server, [raw = server.get()] { raw->tick(); });
}
}

GameTest::GameTest(std::shared_ptr<Window> window, Settings settings, Size frame)
{
	// try_emplace leaves existing keys alone, so a value passed in by a test wins over these two.
	settings.try_emplace("traffic_key_suffix", "123456789012");
	settings.try_emplace("tutorial", "false"); // the tutorial would get in the way of tests
	Launch launch{.package = SOURCE_ROOT,
				  .data = files.path("data"),
				  .settings = std::move(settings),
				  .frame = frame,
				  .window = std::move(window)};
	// A restarted client comes through here again. The server exists by then and is only connected
	// anew, so it keeps its state.
	launch.prepare = [this] {
		if(gameServer)
			connectTo(gameServer);
		else
			gameServer = startGameServer();
		// The weather's latency counts both directions, so each gets half: 0.3 s becomes a delay
		// of 0.15 s.
		setLatency(weather().latency / 2);
		the<WallClock>().setTime(weather().startTime);
		the<Log>().onConsoleLine = [](const std::string &) {};
		the<Log>().notifyException = [this](const std::string &line) { errors.push_back(line); };
		the<LayoutStyles>().onProblem = [this](const std::string &path, const std::string &what) {
			const std::string line = "the layout " + path + " lacks: " + what;
			if(std::find(errors.begin(), errors.end(), line) == errors.end())
				errors.push_back(line);
		};
	};
	client = std::make_unique<Client>(std::move(launch));
}

GameTest::~GameTest()
{
	for(auto &line : errors)
		ADD_FAILURE() << line;
	gameServer.reset();
	client.reset();
}

void GameTest::tick(double seconds)
{
	// Half a frame of tolerance rounds to whole frames and absorbs the rounding errors of the sum:
	// 0.04 s runs one frame, 0.06 s two. Without it, tick(0.1) could run a fourth frame.
	for(double passed = 0; passed < seconds - FRAME / 2 || isAwaitingReplies(passed - seconds); passed += FRAME)
		runFrame();
}

bool GameTest::isAwaitingReplies(double secondsOverTime)
{
	constexpr double SECONDS_UNTIL_VISIBLE = 0.2; // until the screen shows the effects of an answer
	const double latency = weather().latency;
	const auto &clock = *memoryNetwork().clock;
	// The comparison may be exact, because setLatency got the same latency / 2. After a test sets
	// another delay, tick no longer waits for answers.
	const bool isSlow = latency > 0 && clock.delay == latency / 2; // a test may have changed the delay
	const bool hasReceivedMessages = clock.lastArrival > 0;
	// The limit of three latencies keeps a steady stream of messages from holding up tick forever;
	// at 0.3 s it ends after 0.9 s of extra time.
	return isSlow && hasReceivedMessages && secondsOverTime < 3 * latency &&
		   clock.time < clock.lastArrival + SECONDS_UNTIL_VISIBLE;
}

void GameTest::runFrame()
{
	// Both clocks move before the client, so that its tick already sees the time of this frame.
	memoryNetwork().clock->time += FRAME;
	the<WallClock>().advance(FRAME);
	client->tick(FRAME);
}

bool GameTest::wait(const std::function<bool()> &condition, double seconds)
{
	// The condition is checked before the frame, so one that already holds costs no time.
	for(double passed = 0; passed < seconds && !condition(); passed += FRAME) {
		const Size screen = the<Theatre>().visibleSize();
		// These taps run two frames each and don't count towards the time limit. The cap of 500
		// ends a story that never finishes.
		for(int taps = 0; taps < 500 && the<StoryMgr>().isPlayingStory(); taps++)
			tap(Vec2{screen.width / 2, screen.height / 2});
		runFrame();
	}
	// This calls the condition once more even after it has held, so it must bear being repeated.
	return condition();
}

void GameTest::advanceToTuesdayEvening()
{
	constexpr int TUESDAY = 2, EVENING = 22;
	const auto &days = the<Days>();
	// Each round jumps to the next 22:00, until that is on a Tuesday. A clock already between
	// 22:00 and 23:00 on a Tuesday stays as it is.
	while(days.date().tm_wday != TUESDAY || days.date().tm_hour != EVENING)
		the<WallClock>().advance(days.realSecondsUntil(EVENING));
}

void GameTest::setLatency(double seconds)
{
	memoryNetwork().clock->delay = seconds;
}

MemoryTcp &GameTest::memoryNetwork()
{
	// Throws std::bad_cast if the current runtime has another kind of Tcp.
	return dynamic_cast<MemoryTcp &>(the<Tcp>());
}

void GameTest::enterGame(const std::string &name, const std::string &account)
{
	the<GameCfg>().loadAllTablesAtOnce();
	the<GameMgr>().gotoLoginScene();
	the<RoleController>().setRoleID(server().createRole(account, name, Career::eSpear, GenderType::Female)->id);
	logInWhenConnected(account, name);
	const auto entered = std::make_shared<bool>(); // the callback outlives this function
	// Registered before connecting, so that the event can't be missed.
	the<GameSocket>().on<SceneEntered>([entered] { *entered = true; });
	the<GameSocket>().connect();
	// A failed ASSERT leaves only this function; the calling test goes on.
	ASSERT_TRUE(wait([&] { return *entered && the<SceneEntry>().isEnterSceneCompleted(); }));
	tick(GameMgr::FADE);
	closeTownDialogs();
}

// server() still returns the old server afterwards. The caller has to hold the returned pointer to
// use the new one.
std::shared_ptr<GameServer> GameTest::restartServer(GameServer &oldServer)
{
	const std::string roles = files.path("roles");
	removeFile(roles); // left by an earlier call
	RoleFile(oldServer, roles).save();
	const auto next = startGameServer();
	setLatency(weather().latency / 2);
	const RoleFile kept(*next, roles);
	return next;
}

void GameTest::closeTownDialogs()
{
	const auto shows = [] {
		auto &opened = the<OpenFunction>();
		return opened.isShowingOpenFunction() || opened.getNewlyOpenFunctionsNum() > 0;
	};
	// Ends once half a second has passed without an announcement, since closing one may bring up
	// the next.
	while(wait(shows, 0.5))
		ASSERT_TRUE(wait(
			[&] {
				the<UIMgr>().closeAllDlg();
				return !shows();
			},
			200));
	tick(1); // wait for dialogs that open when the town appears
	while(!the<UIMgr>().getShowingDlgs().empty()) { // closing the welfare dialog opens the one with the current events
		the<UIMgr>().closeAllDlg();
		tick(0.5);
	}
}

void GameTest::enterBarrier(int barrierId)
{
	the<DungeonController>().enterDungeon(barrierId, 1);
	const auto isReady = [] { return the<SceneEntry>().isEnterSceneCompleted() && !the<ScreenLock>().isLocked(); };
	// The town's scene still counts as entered right after the request. Without this wait, isReady
	// could hold before the change of scenes has begun.
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	ASSERT_TRUE(wait(isReady));
}

void GameTest::tap(Vec2 at)
{
	the<Input>().touchBegan(1, at);
	// The frame between touch and release lets the client see the press before it ends.
	runFrame();
	the<Input>().touchEnded(1, at);
	runFrame();
}

void GameTest::tap(const Node &node)
{
	tap(node.localToWorld({node.size().width / 2, node.size().height / 2}));
}

void GameTest::tap(const std::string &name)
{
	const Node *node = findVisibleNode(name);
	if(node)
		tap(*node);
	else
		ADD_FAILURE() << "there is no visible node " << name;
}

Node *GameTest::findVisibleNode(const std::string &name)
{
	const auto open = the<UIMgr>().getShowingDlgs();
	// Dialogs first: the town behind them uses the same names.
	for(auto dialog = open.rbegin(); dialog != open.rend(); ++dialog)
		if(Node *found = findVisibleBelow(**dialog, name))
			return found;
	return findVisibleBelow(*the<Theatre>().stage(), name);
}

Layout &GameTest::topDialogLayout()
{
	const auto open = the<UIMgr>().getShowingDlgs();
	// Searches from the back, where the topmost dialog is, and skips those that are listed but not
	// shown.
	const auto front = std::find_if(open.rbegin(), open.rend(), [](Dialog *dialog) { return dialog->isShow(); });
	if(front == open.rend())
		throw std::logic_error("no dialog is open");
	return *(*front)->layout();
}

std::string GameTest::readLabel(const std::string &labelName)
{
	return topDialogLayout().node<Label>(labelName).text();
}

bool GameTest::isDialogButtonEnabled(const std::string &buttonName)
{
	return topDialogLayout().node<MenuItem>(buttonName).isEnabled();
}

ListView &GameTest::findList(const std::string &parentName)
{
	// Only direct children are searched, not lists nested deeper.
	for(Node *child : topDialogLayout().node(parentName).children())
		if(auto *list = dynamic_cast<ListView *>(child))
			return *list;
	throw std::logic_error("there is no list in the node " + parentName);
}

void GameTest::tapRow(const std::string &parentName, int rowNumber)
{
	const ListItem *row = findList(parentName).get_item(rowNumber);
	if(!row)
		throw std::logic_error(parentName + " doesn't show row " + std::to_string(rowNumber));
	// Taps the origin of the row, not its middle as tap(node) does.
	tap(row->localToWorld({0, 0}));
	tick(0.2);
}

std::vector<int> GameTest::selectedRows(const std::string &parentName)
{
	std::vector<int> selected;
	// Rows for which the list has no cell are left out, even if they are within the total.
	for(int row = 1; row <= findList(parentName).get_total_cell(); row++)
		if(const ListItem *cell = findList(parentName).get_item(row); cell && cell->selectedBox->visible())
			selected.push_back(row);
	return selected;
}

GamePictureTest::GamePictureTest(Settings settings, Size window)
	: GameTest(std::make_shared<Window>(
				   WindowOptions{.width = int(window.width), .height = int(window.height), .offscreen = true}),
			   std::move(settings))
{
}

void GamePictureTest::savePicture(const std::string &name)
{
	runFrame(); // Until then the window shows the state before the last changes.
	EXPECT_TRUE(the<Window>().saveScreenshot(screenshotPath(name)));
}

std::vector<Size> windowSizes(const std::vector<Size> &extraSizes)
{
	std::vector<Size> sizes{{1136, 640}};
	// The variable only has to exist; its value doesn't matter.
	if(std::getenv("ALL_WINDOWS"))
		sizes.insert(sizes.end(), extraSizes.begin(), extraSizes.end());
	return sizes;
}
