#pragma once
#include "TestFiles.h"
#include "Weather.h"
#include "client/Client.h"
#include "core/WallClock.h"
#include "engine/Node.h"
#include "gameserver/InMemory.h"
#include "ui/widgets/ListView.h"

class MemoryTcp;

// Runs the whole client without a window against a game server in memory, with helpers to play the game.
class GameTest : public testing::Test {
protected:
	using Settings = std::map<std::string, std::string>; // these override game.ini and platform.ini
	explicit GameTest(std::shared_ptr<Window> window = nullptr, Settings settings = {}, Size frame = weather().window);
	~GameTest() override;

	// Runs frames and moves the wall clock for this long. On the slow connection of a `Weather`, more frames run until
	// the server's answers have arrived.
	void tick(double seconds = FRAME);
	static constexpr double FRAME = 1 / 30.0;
	void runFrame(); // runs exactly one frame, without waiting for answers
	// Runs frames until the condition is true, at most for this long, and returns whether it is. Taps through any story
	// meanwhile.
	bool wait(const std::function<bool()> &condition, double seconds = 10);

	// Loads the tables and enters the town with a new role, skipping the screens for login and role creation.
	void enterGame(const std::string &name = "灯影", const std::string &account = "tester");
	// Waits until the town has announced all newly unlocked functions, and closes every open dialog.
	void closeTownDialogs();
	// Goes from the town into the first map of a barrier, and waits until the hero can fight.
	void enterBarrier(int barrierId);

	void tap(Vec2 at); // in world coordinates
	void tap(const Node &node); // the middle of the node
	void tap(const std::string &name); // the first visible node with this name; fails the test if there is none
	Node *findVisibleNode(const std::string &name); // the first visible node with this name, null if there is none

	// These look into the topmost dialog. Names are those of the nodes in its layout.
	std::string readLabel(const std::string &labelName);
	bool isDialogButtonEnabled(const std::string &buttonName);
	ListView &findList(const std::string &parentName); // the list inside this node
	// Taps a row of that list, counted from 1, and waits for the server's answer.
	void tapRow(const std::string &parentName, int rowNumber);
	std::vector<int> selectedRows(const std::string &parentName);

	GameServer &server() { return *gameServer; }
	// Moves the clock to a Tuesday, 22:00, for tests that depend on the weekday or must not run past midnight.
	void advanceToTuesdayEvening();
	// Delays all traffic from now on by this long in each direction. Without it an answer arrives in the next frame.
	void setLatency(double seconds);
	// Whether answers are still on their way because this `Weather` has a slow connection. Loops that give the server
	// time to answer go on while this is true.
	static bool isAwaitingReplies(double secondsOverTime);
	// Saves the roles of the old server to a file and starts a new server with them, as after a restart of the server.
	// Clients that lost their connection can reconnect to it.
	std::shared_ptr<GameServer> restartServer(GameServer &oldServer);

	// Logged errors, and nodes that a layout lacks. Any that are left at the end fail the test, so a test that expects
	// errors clears them.
	std::vector<std::string> errors;

	TestFiles files; // the client's data
	std::unique_ptr<Client> client;

private:
	static Layout &topDialogLayout();
	static MemoryTcp &memoryNetwork();

	std::shared_ptr<GameServer> gameServer;
};

// A GameTest that renders, and can save screenshots to the build folder.
class GamePictureTest : public GameTest {
protected:
	explicit GamePictureTest(Settings settings = {}, Size window = weather().window); // in pixels
	void savePicture(const std::string &name);
};

// Window sizes for tests that run once per size: the usual one, and under `./check pictures` also `extraSizes`.
//
//	INSTANTIATE_TEST_SUITE_P(Windows, MailPictureTest, testing::ValuesIn(windowSizes({{960, 640}, {1024, 768}})));
std::vector<Size> windowSizes(const std::vector<Size> &extraSizes);
