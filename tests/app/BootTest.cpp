/*
 * Starts a whole client on a packaged and a downloaded set of files and checks which of them
 * becomes active, how an interrupted installation ends, and what happens after errors and with
 * broken manifests. A test writes files below package/ and device/, calls boot(), and then looks
 * at the boot record, the remaining files and the captured console text. Another boot() acts as a
 * restart of the app on the same files.
 */
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "app/UpdateOffer.h"
#include "client/Client.h"
#include "core/Log.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Timers.h"

namespace {
// Starts the whole client with a package and downloaded files that the test provides.
struct BootTest : testing::Test {
	BootTest() { linkResources(files); }

	static std::string manifest(const std::string &revision) { return manifestToText({.revision = revision}); }
	void writePackagedManifest(const std::string &revision) const
	{
		files.write("package/res/assets", manifest(revision));
	}
	void writeDownloadedManifest(const std::string &revision) const
	{
		files.write("device/upd/res/assets", manifest(revision));
	}

	// Destroys the old client before it creates the next, so that two never use the same folder at
	// once. The console text is cleared, so hasLogged sees only what came after the latest call.
	Client &boot()
	{
		console.clear();
		client.reset();
		client = std::make_unique<Client>(
			Launch{.package = files.path("package"), .data = files.path("device"), .prepare = [this] {
					   // Set through `prepare`, not after the constructor, to catch the lines that
					   // are logged during the boot.
					   the<Log>().onConsoleLine = [this](const std::string &line) { console += line + "\n"; };
				   }});
		return *client;
	}
	bool hasLogged(const std::string &line) const { return console.find(line) != console.npos; }

	// Members are destroyed in reverse order, so the client goes first, while the console text
	// that its log writes to and the temporary folder still exist.
	Runtime outer;
	const TestFiles files;
	std::string console;
	std::unique_ptr<Client> client;
};
}

TEST_F(BootTest, DownloadIsUsedOnlyIfItsRevisionIsNewerThanThePackage)
{
	// Only the third number counts: 1.9.30 wins against 2.0.29 because 30 > 29. A missing number
	// is 0, so 1.0.1 wins against 1.2. With equal numbers the package stays active.
	const struct {
		const char *packaged, *downloaded, *active;
	} cases[] = {
		{"1.9.30", "2.0.29", "1.9.30"}, {"1.0.5", "1.0.5", "1.0.5"}, {"1.0.5", "1.0.6", "1.0.6"},
		{"1.2", "1.0.1", "1.0.1"},		{"1.0.5", "1.3", "1.0.5"},
	};
	for(auto &testCase : cases) {
		client.reset();
		std::filesystem::remove_all(files.path("device"));
		writePackagedManifest(testCase.packaged);
		writeDownloadedManifest(testCase.downloaded);
		files.write("device/upd/res/game.ini", "[root]\nuser=downloaded\n");
		EXPECT_EQ(boot().bootRecord().filesinfo.revision, testCase.active)
			<< testCase.packaged << " " << testCase.downloaded;
		// Whichever revision is active, the downloaded file hides the packaged one.
		EXPECT_EQ(the<Files>().read("game.ini"), "[root]\nuser=downloaded\n");
	}
	EXPECT_TRUE(hasLogged("server: 127.0.0.1:8080"));
}

TEST_F(BootTest, DownloadedRegionStaysActiveAfterARestart)
{
	writePackagedManifest("1.0.5");
	writeDownloadedManifest("1.0.6");
	// Region 0 although the download is newer, because it has no src/core/main yet.
	EXPECT_EQ(boot().bootRecord().bootRegion, 0);

	// This file never runs. It only marks the downloaded region as usable.
	files.write("device/upd/src/core/main", "os.exit()");
	EXPECT_EQ(boot().bootRecord().bootRegion, 1);
	EXPECT_TRUE(hasLogged("jump to flash region"));

	// This restart happens inside the same client during the next tick. The console text is not
	// cleared for it.
	the<GameMgr>().reset();
	EXPECT_TRUE(client->tick(0.03));
	EXPECT_TRUE(hasLogged("second time boot") && hasLogged("already in flash region"));
	EXPECT_EQ(client->bootRecord().filesinfo.revision, "1.0.6");
}

TEST_F(BootTest, FinishesAnInterruptedInstallation)
{
	writePackagedManifest("1.0.5");
	AssetManifest list{.revision = "1.0.6"};
	for(const std::string name : {"far/a", "b", "moved"})
		list.files["res/" + name] = UpdateOffer::manifestEntry("new " + name, 2);
	files.write("device/tmp/assets", manifestToText(list));
	// The state after a stop in the middle of the installation: all three files are logged,
	// "moved" is already in upd, the others still wait in tmp/pkg.
	files.write("device/tmp/downloaded.log", "res/moved\nres/far/a\nres/b\n");
	files.write("device/upd/res/moved", "new moved");
	files.write("device/tmp/pkg/res/far/a", "new far/a");
	files.write("device/tmp/pkg/res/b", "new b");
	files.preventFolderCreation("device/upd/res/far");

	// The old revision stays active until every file is installed.
	EXPECT_EQ(boot().bootRecord().filesinfo.revision, "1.0.5");

	removeTree(files.path("device/upd/res/far"));
	EXPECT_EQ(boot().bootRecord().filesinfo.revision, "1.0.6");
	EXPECT_EQ(the<Files>().read("far/a"), "new far/a");
	EXPECT_EQ(the<Files>().read("b"), "new b");
	EXPECT_FALSE(pathExists(files.path("device/tmp")));
}

TEST_F(BootTest, DropsAnInstallationThatLacksAFile)
{
	writePackagedManifest("1.0.5");
	// The list wants "new a", but upd has only "old a" and tmp/pkg has none, whatever the log
	// says. So nothing is installed, not even res/b, which is there.
	const AssetManifest list{.files = {{"res/a", UpdateOffer::manifestEntry("new a", 2)}}, .revision = "1.0.6"};
	files.write("device/upd/res/a", "old a");
	files.write("device/tmp/assets", manifestToText(list));
	files.write("device/tmp/downloaded.log", "res/a\nres/b\n");
	files.write("device/tmp/pkg/res/b", "new b");

	EXPECT_EQ(boot().bootRecord().filesinfo.revision, "1.0.5");
	EXPECT_FALSE(pathExists(files.path("device/tmp/assets")));
	EXPECT_FALSE(pathExists(files.path("device/upd/res/b")));
}

TEST_F(BootTest, UncaughtErrorIsReportedWithAStackTrace)
{
	writePackagedManifest("1.0.5");
	boot();
	std::string reported;
	the<Log>().notifyException = [&](const std::string &text) { reported = text; };
	// The "%s" would be lost or replaced if the message were used as a format string.
	the<Timers>().after(0, [] { throw std::runtime_error("100%s"); });

	client->tick(0.03);
	EXPECT_TRUE(reported.starts_with("uncaught error: 100%s\n")) << reported;
	EXPECT_NE(reported.find("BootTest.cpp:"), reported.npos) << reported;
	EXPECT_TRUE(hasLogged("[main] " + std::string(40, '-') + "\n[main] " + reported));
}

TEST_F(BootTest, GameStartsDespiteABrokenManifest)
{
	writePackagedManifest("1.0.5");
	// An empty file, one that was cut off, a value that isn't a list, and a web page instead of a
	// manifest.
	for(const std::string broken : {"", "return {files={[\"res/a\"]={si", "return 7", "<html>"}) {
		files.write("device/upd/res/assets", broken);
		EXPECT_EQ(boot().bootRecord().filesinfo.revision, "1.0.5");
		EXPECT_TRUE(the<GameMgr>().getScaleFactor() > 0 && hasLogged("set aside"));
		EXPECT_FALSE(pathExists(files.path("device/upd/res/assets")));
		// The broken file is kept under another name. Each round replaces the one from the round
		// before.
		EXPECT_EQ(readFile(files.path("device/upd/res/assets.broken")), broken);
	}
}

TEST_F(BootTest, NewerPackageDeletesDownloadsButNotLinkedFiles)
{
	files.write("outside/mine", "x");
	files.write("device/upd/res/old/deep/file", "x");
	// Deleting upd must remove this link without following it to outside/mine.
	std::filesystem::create_directory_symlink(files.path("outside"), files.path("device/upd/res/link"));
	writePackagedManifest("1.0.5");
	boot(); // the first start after an installation removes nothing
	EXPECT_TRUE(pathExists(files.path("device/upd/res/old/deep/file")));

	writeDownloadedManifest("1.0.7");
	writePackagedManifest("1.0.6");
	boot(); // the downloaded revision is still newer
	EXPECT_TRUE(pathExists(files.path("device/upd/res/old/deep/file")));

	// Without this list, the downloaded revision 1.0.7 no longer protects the folder from a newer
	// package.
	std::filesystem::remove(files.path("device/upd/res/assets"));
	files.write("package/res/assets", "return {");
	boot(); // the revision of the package is unknown
	EXPECT_TRUE(pathExists(files.path("device/upd/res/old/deep/file")));

	writePackagedManifest("1.0.8");
	boot();
	// The old version is still 1.0.5, as the two starts in between didn't record another one.
	EXPECT_TRUE(hasLogged("rom version change(old=1.0.5, new=1.0.8)"));
	EXPECT_FALSE(pathExists(files.path("device/upd")));
	EXPECT_TRUE(pathExists(files.path("outside/mine")));

	boot();
	EXPECT_TRUE(hasLogged("rom version unchange =>1.0.8"));
}
