#pragma once
#include "TestFiles.h"
#include "Weather.h"
#include "client/Client.h"
#include "core/WallClock.h"
#include "engine/Node.h"
#include "gameserver/InMemory.h"
#include "ui/widgets/ListView.h"

class MemoryTcp;

// The whole client without a window, its game server in memory, and hands to play with.
class GameTest : public testing::Test {
protected:
	using Settings = std::map<std::string, std::string>; // in place of those in game.ini and platform.ini
	explicit GameTest(std::shared_ptr<Window> window = nullptr, Settings settings = {},
					  Size frame = weather().window);
	~GameTest() override;

	// Makes time pass, in frames and on the wall clock; on a slow line until the server's answers are there, too.
	void tick(double seconds = FRAME);
	static constexpr double FRAME = 1 / 30.0;
	void frame(); // one, whatever is under way
	// Until it holds, for at most this long. A story that plays meanwhile is tapped through.
	bool wait(const std::function<bool()> &what, double seconds = 10);

	// Loads the tables and lets a player with a new role into the town, without the screens on the way.
	void enterGame(const std::string &name = "灯影", const std::string &account = "tester");
	// Until the town has shown him all functions that are new; it closes what else is open.
	void settle();
	// From there into a barrier's first map, until the hero may fight.
	void enterBarrier(int barrier);

	void tap(Vec2 at); // in the world
	void tap(const Node &node); // its middle
	void tap(const std::string &name); // of the first such node on the stage that shows
	Node *seen(const std::string &name); // null when there is none, or it doesn't show

	// What the dialog in front shows, by the names of its layout.
	std::string label(const std::string &name);
	bool enabled(const std::string &name); // a button
	ListView &list(const std::string &place); // by the node that it stands on
	void tapRow(const std::string &place, int index); // of such a list, from 1, and lets the server answer
	std::vector<int> markedRows(const std::string &place);

	GameServer &server() { return *gameServer; }
	void usualDay(); // from now on: a Tuesday evening, for what only some days offer or midnight changes
	void slowLine(double seconds); // each way, from now on: by itself every answer is there a frame later
	// Who gives the server time to answer gives it as much more as the line of this weather takes.
	static bool isLate(double waited);
	// Another one that has the roles of this one from a file, as the next evening. Whose line was cut can connect there.
	std::shared_ptr<GameServer> reopen(GameServer &closed);

	// Error lines, and what a layout lacks, fail the test unless it expects them.
	std::vector<std::string> errors;

	TestFiles files; // the client's data
	std::unique_ptr<Client> client;

private:
	static Layout &dialog();
	static MemoryTcp &line();

	std::shared_ptr<GameServer> gameServer;
};

// The same, drawn: `picture` saves what a player would see into the build folder.
class GamePictureTest : public GameTest {
protected:
	explicit GamePictureTest(Settings settings = {}, Size window = weather().window); // in pixels
	void picture(const std::string &name);
};

// For a picture in each window: the usual one, and these too after `./check pictures`.
//
//	INSTANTIATE_TEST_SUITE_P(Windows, MailPictureTest, testing::ValuesIn(windows({{960, 640}, {1024, 768}})));
std::vector<Size> windows(const std::vector<Size> &others);
