/*
 * Runs whole clients against a local web server that the test itself serves, to check updating
 * over HTTP. The constructor writes a package whose manifest lists one old picture under revision
 * 1.1.1, and publish() turns the offer of 1.1.2 into ready HTTP responses. launch() points a
 * client at both. Its data folder is the same for each client of a test, so what one client leaves
 * there is found by the next.
 */
#include "AlertHand.h"
#include "PhoneRecorder.h"
#include "app/Boot.h"
#include "app/UpdateOffer.h"
#include "client/Client.h"
#include "core/MultiLang.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "gameserver/WebServer.h"
#include <csignal>
#include <sys/wait.h>
#include <thread>

namespace {
constexpr const char *TITLE = "images/background/title.jpg";

// The whole client with the game's resources, and a web server that offers an update.
struct HotUpdateRunTest : testing::Test {
	HotUpdateRunTest()
	{
		linkResources(files);
		AssetManifest packaged{.revision = "1.1.1"};
		packaged.files[std::string("res/") + TITLE] = UpdateOffer::manifestEntry(oldTitle, 1);
		files.write("package/res/assets", manifestToText(packaged));
		offer.addFile(std::string("res/") + TITLE, newTitle);
		for(const char *name : {"a", "b", "c", "d", "e", "f"})
			offer.addFile(std::string("res/new/") + name, std::string(100000, name[0]));
		publish();
	}

	void publish()
	{
		offer.publish("1.1.2", server.url());
		server.pages.clear();
		for(auto &[path, content] : offer.pages)
			server.pages[path] =
				fillPlaceholders("HTTP/1.1 200 OK\r\nContent-Length: %d\r\n\r\n", {content.size()}) + content;
	}

	Launch launch() const
	{
		return {.package = files.path("package"),
				.data = files.path("device"),
				.settings = {{"versionServer", server.url()}},
				.prepare = [] {
					Runtime::current()->provide<NativeLayer>(std::make_shared<PhoneRecorder>(TargetPlatform::windows));
				}};
	}

	// Runs the client until `condition` is true. Returns false if it isn't within a minute of game time.
	bool runUntil(Client &client, const std::function<bool()> &condition)
	{
		for(int frame = 0; frame < 1800 && client.tick(1 / 30.0); frame++) {
			if(condition())
				return true;
			server.handleRequests();
			// Game time runs faster than real time: 1800 frames pause for only about 0.36 s in
			// total, which still gives the sockets time to deliver.
			std::this_thread::sleep_for(std::chrono::microseconds(200));
		}
		return false;
	}

	// Runs the client in a child process, and kills it after this many requests.
	void playAndKill(size_t requests)
	{
		// The child has only a copy of this fixture. The parent serves the requests, so
		// server.requests counts what the child has asked for.
		const pid_t player = fork();
		if(player == 0) {
			Client client(launch());
			while(client.tick(1 / 30.0))
				std::this_thread::sleep_for(std::chrono::milliseconds(1));
			// Ends the child without returning into the test runner. The exit is then no signal,
			// so the check below fails.
			_exit(0);
		}
		for(int i = 0; i < 30000 && server.requests.size() < requests; i++) {
			server.handleRequests();
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
		kill(player, SIGKILL);
		int status = 0;
		// Waits until the child is gone, so that it can't write to the data folder while the next
		// client uses it.
		waitpid(player, &status, 0);
		EXPECT_TRUE(WIFSIGNALED(status));
	}

	static std::string title() { return the<Files>().read(TITLE).value_or(""); }

	// Must stay the first member: it exists before the<Tcp>() is called for the server, and is
	// destroyed last.
	Runtime outer;
	TestFiles files;
	WebServer server{the<Tcp>()};
	UpdateOffer offer;
	const std::string oldTitle = readFile(SOURCE_ROOT "/res/images/background/title.jpg").value();
	const std::string newTitle = readFile(SOURCE_ROOT "/res/ui/paihangbanbeijing.jpg").value();
};
}

TEST_F(HotUpdateRunTest, UpdateResumesAfterTheGameWasKilled)
{
	playAndKill(6); // the description, the list and four files
	server.requests.clear();

	Client client(launch());
	// The partly downloaded update must not show yet.
	EXPECT_TRUE(title() == oldTitle);
	ASSERT_TRUE(runUntil(client, [] { return the<BootRecord>().filesinfo.revision == "1.1.2"; }));
	// A full update needs the description, the list and each file. Fewer requests prove that files
	// from the killed run were reused.
	EXPECT_LT(server.requests.size(), 2 + offer.manifest.files.size());
	EXPECT_TRUE(title() == newTitle);

	server.requests.clear();
	EXPECT_TRUE(
		runUntil(client, [&] { return server.requests.size() == 1; })); // up to date: only the description is read
}

TEST_F(HotUpdateRunTest, FailedUpdateShowsAMessageAndKeepsTheOldFiles)
{
	const std::string changedFile = "/cdn/res/new/d";
	// The cut response still announces its full length, while the changed last byte leaves the
	// length right, so only a check of the content can notice it.
	const struct {
		std::function<void()> fault;
		const char *message;
	} cases[] = {
		{[&] { server.pages["/release/update.txt"] = "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; },
		 "update.get_version_err"},
		{[&] { server.pages[changedFile] = "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; },
		 "update.download_fail"},
		{[&] { server.pages[changedFile].resize(5000); }, "update.download_fail"},
		{[&] { server.pages[changedFile].back() = 'x'; }, "update.download_fail"},
		{[&] {
			 // Has to be the last case, because the offer keeps the added file and each later
			 // publish() would include it.
			 offer.addFile("../../outside", "x");
			 publish();
		 },
		 "update.get_version_err"},
	};
	for(auto &testCase : cases) {
		publish();
		testCase.fault();
		Client client(launch());
		EXPECT_TRUE(runUntil(client, [&] { return alertText() == text(testCase.message); })) << testCase.message;
		EXPECT_TRUE(title() == oldTitle);
		EXPECT_FALSE(pathExists(files.path("device/upd/res/assets")));
		EXPECT_FALSE(pathExists(files.path("outside")));
	}
}
