/*
 * Plays updates from the version check to the installation against a server in memory, and checks
 * the last event, the requested paths and the files on the device. A test changes the offer,
 * publishes it and calls runUpdate. The device folder survives restartClient, so a test can
 * interrupt an update and resume it, while the record of requests starts anew. Changes to the
 * manifest must come before publish, or the client would still get the previous list.
 */
#include "AlertHand.h"
#include "app/UpdateTest.h"
#include "app/update/StateDownload.h"
#include "core/Log.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "ui/ScreenLock.h"
#include <nettle/eddsa.h>
#include <random>
#include <zip.h>

using Paths = std::vector<std::string>;

namespace {
struct HotUpdateTest : UpdateTest {
	HotUpdateTest()
	{
		// Files are downloaded in the order of their paths: a, b, c, d, then title.jpg. Several
		// tests depend on this to know where a download stops.
		for(const char *name : {"a", "b", "c", "d"})
			offer.addFile(std::string("res/new/") + name, std::string("content of ") + name);
		offer.addFile("res/title.jpg", "new title");
		offer.publish("1.1.11", "http://server");
	}

	std::string title() const { return the<Files>().read("title.jpg").value_or(""); }
	// Besides the old content, this needs the list to be absent: with a list in upd, the next boot
	// could take the download for a complete revision.
	void expectNoUpdate() const
	{
		EXPECT_EQ(title(), "old title");
		EXPECT_EQ(readFromDevice("upd/res/assets"), std::nullopt);
		EXPECT_FALSE(the<GameMgr>().isResetRequested());
	}
};
}

TEST_F(HotUpdateTest, VersionCheckReportsInvalidUpdatesAndOutdatedApps)
{
	// An app that is too old is reported even if the revision isn't newer. The store address is
	// either a text, in which ${client_platform} becomes "store" here, or a table by platform,
	// which gives an empty address if "store" is not in it. The ios entry has no effect on an
	// android device. An unreachable list and a syntax error both count as a version error.
	const struct {
		const char *revision, *extraEntries, *event, *url;
	} cases[] = {
		{"1.1.10", "", "EVENT_ALREADY_NEW", ""},
		{"1.1.9", "", "EVENT_ALREADY_NEW", ""},
		{"1.1.11", "filelist=\"nowhere\"", "EVENT_VERSION_ERR", ""},
		{"1.1.11", "root_path={{", "EVENT_VERSION_ERR", ""},
		{"1.1.10", "minor_compatible_version=\"1.0.1\", latest_pkg_url=\"http://${client_platform}/b\"",
		 "EVENT_NEW_RUNTIME", "http://store/b"},
		{"1.1.10", "minor_compatible_version=\"1.0.1\", latest_pkg_url={other=\"http://a\"}", "EVENT_NEW_RUNTIME", ""},
		{"1.1.10", "android_pf_sdk_ver={store=2}, latest_pkg_url={store=\"http://a\"}", "EVENT_NEW_RUNTIME",
		 "http://a"},
		{"1.1.10", "ios_pf_sdk_ver={store=2}", "EVENT_ALREADY_NEW", ""},
	};

	for(auto &testCase : cases) {
		restartClient();
		device->kind = TargetPlatform::android;
		offer.publish(testCase.revision, "http://server", testCase.extraEntries);
		EXPECT_EQ(runUpdate(), testCase.event) << testCase.revision << " " << testCase.extraEntries;
		EXPECT_EQ(news.back().url, testCase.url);
		expectNoUpdate();
	}

	restartClient();
	// Without a version server the answer comes at once, so no tick is needed before the check.
	the<GameCfg>().versionServer.clear();
	the<UpdateController>().checkVersion();
	EXPECT_EQ(news.at(0).event, UpdateEvent::EVENT_ALREADY_NEW);
	EXPECT_TRUE(http->requests.empty());
}

TEST_F(HotUpdateTest, DownloadsAndInstallsChangedFilesAndRestarts)
{
	// Starts from an empty list, so that only the files added below can be requested.
	offer.manifest.files.clear();
	offer.addFile("res/title.jpg", "new title");
	offer.addFile("res/map/a b#.png", "a map");
	offer.addFile("res/ini/a.ini", "old a"); // a newer revision number, but the same content
	offer.addFile("res/assets", "an older list");
	offer.publish("1.1.11", "http://server");

	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	// The space and the # are escaped, or the # would cut off the rest of the URL. The unchanged
	// a.ini isn't requested, and neither is res/assets, where the new list itself is installed.
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/map/a%20b%23.png", "/cdn/res/title.jpg"}));
	EXPECT_LT(http->requests.back().maxBytes, 2 << 20); // the limit keeps a server from filling up the device

	EXPECT_EQ(title(), "new title");
	EXPECT_EQ(readFromDevice("upd/res/map/a b#.png"), "a map");
	EXPECT_EQ(readFromDevice("upd/res/assets"), offer.pages["/cdn/list"]);
	EXPECT_FALSE(pathExists(files.path("device/tmp")));
	EXPECT_TRUE(the<GameMgr>().isResetRequested());

	// The last news is EVENT_COMPLETE, so the final progress is the one before it. Its 14 bytes
	// are "new title" with 9 and "a map" with 5.
	const UpdateNews &lastProgress = news[news.size() - 2];
	EXPECT_EQ(lastProgress.event, UpdateEvent::EVENT_PROGRESS_OVERALL);
	EXPECT_EQ(lastProgress.done, 14u);
	EXPECT_EQ(lastProgress.total, 14u);
}

TEST_F(HotUpdateTest, ReadsAZippedFileList)
{
	zip_t *archive = zip_open(files.path("list.zip").c_str(), ZIP_CREATE, nullptr);
	// libzip reads this buffer only in zip_close and, because of the last 0, doesn't free it. So
	// the string must live at least until then.
	const std::string list = offer.pages["/cdn/list"];
	zip_file_add(archive, "assets", zip_source_buffer(archive, list.data(), list.size(), 0), 0);
	ASSERT_EQ(zip_close(archive), 0);
	offer.pages["/cdn/list.zip"] = readFile(files.path("list.zip")).value();

	const std::string zipEntries = "filelist_zip=\"list.zip\", filelist_unzip_name=";

	// The archive has no entry with this name, so there is no list to read.
	offer.publish("1.1.11", "http://server", zipEntries + "\"other\"");
	EXPECT_EQ(runUpdate(), "EVENT_VERSION_ERR");

	offer.publish("1.1.11", "http://server", zipEntries + "\"assets\"");
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(readFromDevice("upd/res/assets"), list);
}

TEST_F(HotUpdateTest, ResumesAnInterruptedDownload)
{
	the<UpdateController>().checkVersion();
	// Stops as soon as c is requested. It isn't logged as downloaded by then, so it is requested
	// again after the restart.
	while(downloadedPaths().size() < 3)
		tick(0.1);
	const Paths firstDownloads = downloadedPaths();

	restartClient();
	removeFile(files.path("device/tmp/pkg/res/new/a")); // logged as downloaded, but missing
	files.write("device/tmp/pkg/res/new/b", ""); // logged as downloaded, but left empty by a power cut

	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(firstDownloads, (Paths{"/cdn/res/new/a", "/cdn/res/new/b", "/cdn/res/new/c"}));
	// Both a and b are requested again, since a line in the log isn't enough: the file must also
	// be there with the right content.
	EXPECT_EQ(downloadedPaths(),
			  (Paths{"/cdn/res/new/a", "/cdn/res/new/b", "/cdn/res/new/c", "/cdn/res/new/d", "/cdn/res/title.jpg"}));
	for(const char *name : {"a", "b", "c", "d"})
		EXPECT_EQ(readFromDevice(std::string("upd/res/new/") + name), std::string("content of ") + name);
}

TEST_F(HotUpdateTest, FileLostBeforeInstallationIsDownloadedAgain)
{
	// Every later request deletes the finished file a, so it is missing when the installation is
	// about to begin. Then no file may be installed, not even the complete b.
	http->respond = [this](const HttpRequest &request) {
		removeFile(files.path("device/tmp/pkg/res/new/a"));
		return offer.respondTo(request.url);
	};
	EXPECT_EQ(runUpdate(), "EVENT_NETWORK_ERR");
	EXPECT_FALSE(pathExists(files.path("device/upd/res/new/b")));

	restartClient();
	// This must keep the other downloads although it can't finish the installation. Only then is a
	// the single file to be requested below.
	ScratchFolder::completeInterruptedInstallation();
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(downloadedPaths(), Paths{"/cdn/res/new/a"});
	EXPECT_EQ(readFromDevice("upd/res/new/a"), "content of a");
}

TEST_F(HotUpdateTest, NewerRevisionRestartsTheDownload)
{
	// The download stops at c, which the server lacks, with a and b logged.
	offer.pages.erase("/cdn/res/new/c");
	EXPECT_EQ(runUpdate(), "EVENT_NETWORK_ERR");
	EXPECT_EQ(readFromDevice("tmp/downloaded.log"), "res/new/a\nres/new/b\n");

	offer.addFile("res/new/c", "back");
	offer.publish("1.1.12", "http://server");
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	// The first three requests belong to the failed attempt. For the new revision a and b are
	// loaded again, although their content is the same.
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/new/a", "/cdn/res/new/b", "/cdn/res/new/c", "/cdn/res/new/a",
										"/cdn/res/new/b", "/cdn/res/new/c", "/cdn/res/new/d", "/cdn/res/title.jpg"}));
}

TEST_F(HotUpdateTest, KeepsTheOldFilesWhenAnythingFails)
{
	// The faults are a missing file, one that is a byte short, paths that leave the folder, and a
	// folder that can't be created. A line break in a path is refused because downloaded.log has
	// one path per line, so one name could pass for two files.
	const struct {
		std::function<void()> fault;
		const char *event;
	} cases[] = {
		{[&] { offer.pages.erase("/cdn/res/title.jpg"); }, "EVENT_NETWORK_ERR"},
		{[&] { offer.pages["/cdn/res/title.jpg"] = "new titl"; }, "EVENT_NETWORK_ERR"},
		{[&] { offer.addFile("../title.jpg", "outside"); }, "EVENT_VERSION_ERR"},
		{[&] { offer.addFile("/etc/title", "outside"); }, "EVENT_VERSION_ERR"},
		{[&] { offer.addFile("res/a\nres/title.jpg", "two lines"); }, "EVENT_VERSION_ERR"},
		{[&] { offer.addFile("res/assets/a", "makes a folder of the manifest"); }, "EVENT_VERSION_ERR"},
		{[&] { files.preventFolderCreation("device/upd/res/new"); }, "EVENT_NETWORK_ERR"},
	};

	const UpdateOffer completeOffer = offer;
	// Each case starts from the complete offer. The fault comes before publish, so that added
	// files get into the list; publish doesn't bring back pages that were removed or changed.
	for(auto &testCase : cases) {
		offer = completeOffer;
		testCase.fault();
		offer.publish("1.1.11", "http://server");
		restartClient();
		EXPECT_EQ(runUpdate(), testCase.event) << &testCase - cases;
		expectNoUpdate();
	}

	// The last fault blocked a folder in upd. Without that obstacle the same offer can be
	// installed.
	removeTree(files.path("device/upd"));
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(title(), "new title");
}

TEST_F(HotUpdateTest, BackupServerIsTriedForMissingButNotForDamagedFiles)
{
	offer.publish("1.1.11", "http://server", "secondary_root_path=\"http://server/second\"");
	offer.pages["/second/res/new/b"] = offer.pages["/cdn/res/new/b"];
	offer.pages.erase("/cdn/res/new/b");
	offer.pages["/cdn/res/new/c"] = "wrong";

	EXPECT_EQ(runUpdate(), "EVENT_NETWORK_ERR");
	// The first server lacks b, so the second one is asked. It isn't asked for c, which arrived
	// with the wrong content, and the update ends there.
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/new/a", "/cdn/res/new/b", "/second/res/new/b", "/cdn/res/new/c"}));
}

TEST_F(HotUpdateTest, UpdateWithALowerThirdNumberIsDownloadedOnlyOnce)
{
	// The version check compares the numbers from left to right, so 1.2.0 is newer than 1.1.x.
	offer.publish("1.2.0", "http://server");
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	restartClient(); // the boot compares only the third number, so it keeps the package
	EXPECT_EQ(runUpdate(), "EVENT_ALREADY_NEW");
	EXPECT_EQ(downloadedPaths(), Paths());
}

TEST_F(HotUpdateTest, AsksBeforeItUsesMobileData)
{
	// On this kind of device runUpdate ends at the question, and the download waits for the OK
	// button.
	device->kind = TargetPlatform::other;
	EXPECT_EQ(runUpdate(), "EVENT_NEW_VERSION");
	tapAlertButton("btnOk");
	tick(10);
	EXPECT_EQ(updateEventName(news.back().event), std::string("EVENT_COMPLETE"));

	const struct {
		uint64_t bytes;
		// Sizes are rounded up, so 1 byte is 1KB. Exactly 10 * 1024 * 1024 bytes are still shown
		// in KB; one byte more is shown as 11MB.
		const char *text;
	} sizes[] = {{0, "0KB"}, {1, "1KB"}, {10485760, "10240KB"}, {10485761, "11MB"}};
	for(auto &size : sizes)
		EXPECT_EQ(formatFileSize(size.bytes), size.text);
}

TEST_F(HotUpdateTest, ProgressNeverExceeds100PercentWithWrongFileSizes)
{
	const struct {
		uint64_t done, total;
		int percent;
		// 1536 / 10240 is 15 percent, and here 1536 bytes are rounded down to 1KB. 4096 of 1024
		// bytes would be 400 percent but stops at 100. A total of 0 gives 0 percent instead of a
		// division by zero.
		const char *text;
	} cases[] = {{1536, 10240, 15, "1KB/10KB"}, {4096, 1024, 100, "4KB/1KB"}, {4096, 0, 0, "4KB/0KB"}};
	for(auto &expected : cases) {
		const UpdateNews progress{
			.event = UpdateEvent::EVENT_PROGRESS_OVERALL, .done = expected.done, .total = expected.total};
		EXPECT_EQ(int(progress.downloadedPercent()), expected.percent);
		EXPECT_EQ(progress.progressText(), expected.text);
	}
}

TEST_F(HotUpdateTest, RequiresSignaturesWhenAPublicKeyIsSet)
{
	uint8_t secretKey[ED25519_KEY_SIZE] = {1, 2, 3}, publicKey[ED25519_KEY_SIZE];
	ed25519_sha512_public_key(publicKey, secretKey);
	std::string publicKeyInHex;
	// Two digits for each byte, the higher half first: 175 becomes "af".
	for(const uint8_t byte : publicKey) {
		constexpr const char *HEX_DIGITS = "0123456789abcdef";
		publicKeyInHex += HEX_DIGITS[byte >> 4];
		publicKeyInHex += HEX_DIGITS[byte & 15];
	}

	// Signs the page as it is now, so it must be called after publish. When the page changes, its
	// old signature no longer fits.
	const auto sign = [&](const std::string &page) {
		const std::string &content = offer.pages[page];
		uint8_t signature[ED25519_SIGNATURE_SIZE];
		ed25519_sha512_sign(publicKey, secretKey, content.size(), reinterpret_cast<const uint8_t *>(content.data()),
							signature);
		offer.pages[page + ".sig"] = {signature, signature + sizeof signature};
	};
	const auto runSignedUpdate = [&] {
		restartClient();
		the<GameCfg>().update_public_key = publicKeyInHex;
		return runUpdate();
	};

	EXPECT_EQ(runSignedUpdate(), "EVENT_VERSION_ERR");
	// One signature lasts for all rounds, because each publishes the same revision and address and
	// so the same version page.
	sign("/release/update.txt");

	offer.manifest.files = {{"res/title.jpg", UpdateOffer::manifestEntry("new title", 2)}};
	// The second hash belongs to other content, so the file is refused although its size and CRC
	// are right. The successful case must be last, as nothing is left to update after it.
	const struct {
		const char *sha256, *event;
	} cases[] = {{"", "EVENT_NETWORK_ERR"}, // rejected without a SHA-256, as a CRC can be forged
				 {"b8d829e1030630d9e823daa74adf632aba14166ca4cfc57ab3f8f81f5189c9dd", "EVENT_NETWORK_ERR"},
				 {"9bfeecc2c0d7ae0c11f118cd49b249cc543537db31fd34d40882786d8bb9eaf2", "EVENT_COMPLETE"}};
	for(auto &testCase : cases) {
		offer.manifest.files["res/title.jpg"].sha256 = testCase.sha256;
		offer.publish("1.1.11", "http://server");
		EXPECT_EQ(runSignedUpdate(), "EVENT_VERSION_ERR"); // the signature is missing or belongs to the previous list
		sign("/cdn/list");
		EXPECT_EQ(runSignedUpdate(), testCase.event);
	}
}

TEST_F(HotUpdateTest, GameConnectsOnlyWithUpToDateFiles)
{
	int connectionCount = 0;
	// Returns the number of connections so far, not only those of this call.
	const auto connect = [&] {
		the<ScreenLock>().lockScreen(); // callers lock the screen while they connect
		the<UpdateController>().check_version_before_connect([&] { connectionCount++; });
		tick(2);
		return connectionCount;
	};

	// An update is available, so the game asks for a restart instead of connecting.
	EXPECT_EQ(connect(), 0);
	tapAlertButton("btnOk");
	EXPECT_TRUE(the<GameMgr>().isResetRequested());

	restartClient();
	const auto completePages = offer.pages;
	// With no pages the check fails, which must not count as up to date. The alert offers a retry.
	offer.pages.clear();
	EXPECT_EQ(connect(), 0);

	offer.pages = completePages;
	offer.manifest.files = package.files; // a newer revision with the same files needs no update
	offer.publish("1.1.12", "http://server");
	tapAlertButton("btnOk"); // retry
	tick(2);
	EXPECT_EQ(connectionCount, 1);

	EXPECT_EQ(runUpdate(), "EVENT_ALREADY_NEW");

	// Without a version server there is nothing to check, and the second connection follows.
	the<GameCfg>().versionServer.clear();
	EXPECT_EQ(connect(), 2);
}

TEST_F(HotUpdateTest, DamagedFileListChangesNothingOutsideTheDeviceFolder)
{
	const char *const pieces[] = {"..", "../", "/",	 "{",	 "}",	"\"",	"\n",
								  "=",	",",   "-1", "1e99", "nan", "[1]=", "res/assets"};
	// The fixed seed repeats the same damage in each run of the same build, so a failing round can
	// be examined.
	std::mt19937 random(1);
	const auto randomUpTo = [&](size_t maximum) { return std::uniform_int_distribution<size_t>(0, maximum)(random); };
	const UpdateOffer completeOffer = offer;
	std::set<std::string> events;
	for(int round = 0; round < 40; round++) {
		offer = completeOffer;
		// 0 is one of four equally likely values, so about a quarter of the rounds damage the
		// version page and the others the list.
		std::string &text = offer.pages[randomUpTo(3) ? "/cdn/list" : "/release/update.txt"];
		// Counts from a random start up to 3, which makes one to four changes: a start at 2 makes
		// two.
		for(size_t changes = randomUpTo(3); changes <= 3; changes++)
			text.replace(randomUpTo(text.size()), randomUpTo(4), pieces[randomUpTo(std::size(pieces) - 1)]);

		removeTree(files.path("device"));
		restartClient();
		the<Log>().onConsoleLine = [](const std::string &) {};
		events.insert(runUpdate());
		// A path that got out of the device folder would show up here as another entry.
		ASSERT_EQ(listDirectory(files.path("")), (Paths{"device", "package"})) << text;
		ASSERT_EQ(listDirectory(files.path("package")), (Paths{"res"})) << text;
	}
	// Both results must occur. Otherwise the damage was too weak to matter or too strong for any
	// update to get through.
	EXPECT_TRUE(events.contains("EVENT_COMPLETE") && events.contains("EVENT_VERSION_ERR"));
}
