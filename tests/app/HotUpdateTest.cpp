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
		for(const char *name : {"a", "b", "c", "d"})
			offer.addFile(std::string("res/new/") + name, std::string("content of ") + name);
		offer.addFile("res/title.jpg", "new title");
		offer.publish("1.1.11", "http://server");
	}

	std::string title() const { return the<Files>().read("title.jpg").value_or(""); }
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
	const struct {
		const char *revision, *more, *event, *url;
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
	for(auto &each : cases) {
		restartClient();
		device->kind = TargetPlatform::android;
		offer.publish(each.revision, "http://server", each.more);
		EXPECT_EQ(runUpdate(), each.event) << each.revision << " " << each.more;
		EXPECT_EQ(news.back().url, each.url);
		expectNoUpdate();
	}
	restartClient();
	the<GameCfg>().versionServer.clear();
	the<UpdateController>().checkVersion();
	EXPECT_EQ(news.at(0).event, UpdateEvent::EVENT_ALREADY_NEW);
	EXPECT_TRUE(http->requests.empty());
}

TEST_F(HotUpdateTest, DownloadsAndInstallsChangedFilesAndRestarts)
{
	offer.manifest.files.clear();
	offer.addFile("res/title.jpg", "new title");
	offer.addFile("res/map/a b#.png", "a map");
	offer.addFile("res/ini/a.ini", "old a"); // a newer revision number, but the same content
	offer.addFile("res/assets", "an older list");
	offer.publish("1.1.11", "http://server");
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/map/a%20b%23.png", "/cdn/res/title.jpg"}));
	EXPECT_LT(http->requests.back().maxBytes, 2 << 20); // the limit keeps a server from filling up the device
	EXPECT_EQ(title(), "new title");
	EXPECT_EQ(readFromDevice("upd/res/map/a b#.png"), "a map");
	EXPECT_EQ(readFromDevice("upd/res/assets"), offer.pages["/cdn/list"]);
	EXPECT_FALSE(pathExists(files.path("device/tmp")));
	EXPECT_TRUE(the<GameMgr>().isResetRequested());
	const UpdateNews &last = news[news.size() - 2];
	EXPECT_EQ(last.event, UpdateEvent::EVENT_PROGRESS_OVERALL);
	EXPECT_EQ(last.done, 14u);
	EXPECT_EQ(last.total, 14u);
}

TEST_F(HotUpdateTest, ReadsAZippedFileList)
{
	zip_t *archive = zip_open(files.path("list.zip").c_str(), ZIP_CREATE, nullptr);
	const std::string list = offer.pages["/cdn/list"];
	zip_file_add(archive, "assets", zip_source_buffer(archive, list.data(), list.size(), 0), 0);
	ASSERT_EQ(zip_close(archive), 0);
	offer.pages["/cdn/list.zip"] = readFile(files.path("list.zip")).value();
	const std::string more = "filelist_zip=\"list.zip\", filelist_unzip_name=";
	offer.publish("1.1.11", "http://server", more + "\"other\"");
	EXPECT_EQ(runUpdate(), "EVENT_VERSION_ERR");
	offer.publish("1.1.11", "http://server", more + "\"assets\"");
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(readFromDevice("upd/res/assets"), list);
}

TEST_F(HotUpdateTest, ResumesAnInterruptedDownload)
{
	the<UpdateController>().checkVersion();
	while(downloadedPaths().size() < 3)
		tick(0.1);
	const Paths before = downloadedPaths();
	restartClient();
	removeFile(files.path("device/tmp/pkg/res/new/a")); // logged as downloaded, but missing
	files.write("device/tmp/pkg/res/new/b", ""); // logged as downloaded, but left empty by a power cut
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(before, (Paths{"/cdn/res/new/a", "/cdn/res/new/b", "/cdn/res/new/c"}));
	EXPECT_EQ(downloadedPaths(),
			  (Paths{"/cdn/res/new/a", "/cdn/res/new/b", "/cdn/res/new/c", "/cdn/res/new/d", "/cdn/res/title.jpg"}));
	for(const char *name : {"a", "b", "c", "d"})
		EXPECT_EQ(readFromDevice(std::string("upd/res/new/") + name), std::string("content of ") + name);
}

TEST_F(HotUpdateTest, FileLostBeforeInstallationIsDownloadedAgain)
{
	http->respond = [this](const HttpRequest &request) {
		removeFile(files.path("device/tmp/pkg/res/new/a"));
		return offer.respondTo(request.url);
	};
	EXPECT_EQ(runUpdate(), "EVENT_NETWORK_ERR");
	EXPECT_FALSE(pathExists(files.path("device/upd/res/new/b")));
	restartClient();
	ScratchFolder::completeInterruptedInstallation();
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(downloadedPaths(), Paths{"/cdn/res/new/a"});
	EXPECT_EQ(readFromDevice("upd/res/new/a"), "content of a");
}

TEST_F(HotUpdateTest, NewerRevisionRestartsTheDownload)
{
	offer.pages.erase("/cdn/res/new/c");
	EXPECT_EQ(runUpdate(), "EVENT_NETWORK_ERR");
	EXPECT_EQ(readFromDevice("tmp/downloaded.log"), "res/new/a\nres/new/b\n");
	offer.addFile("res/new/c", "back");
	offer.publish("1.1.12", "http://server");
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/new/a", "/cdn/res/new/b", "/cdn/res/new/c", "/cdn/res/new/a",
										"/cdn/res/new/b", "/cdn/res/new/c", "/cdn/res/new/d", "/cdn/res/title.jpg"}));
}

TEST_F(HotUpdateTest, KeepsTheOldFilesWhenAnythingFails)
{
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
	const UpdateOffer whole = offer;
	for(auto &each : cases) {
		offer = whole;
		each.fault();
		offer.publish("1.1.11", "http://server");
		restartClient();
		EXPECT_EQ(runUpdate(), each.event) << &each - cases;
		expectNoUpdate();
	}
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
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/new/a", "/cdn/res/new/b", "/second/res/new/b", "/cdn/res/new/c"}));
}

TEST_F(HotUpdateTest, UpdateWithALowerThirdNumberIsDownloadedOnlyOnce)
{
	offer.publish("1.2.0", "http://server");
	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	restartClient(); // the boot compares only the third number, so it keeps the package
	EXPECT_EQ(runUpdate(), "EVENT_ALREADY_NEW");
	EXPECT_EQ(downloadedPaths(), Paths());
}

TEST_F(HotUpdateTest, AsksBeforeItUsesMobileData)
{
	device->kind = TargetPlatform::other;
	EXPECT_EQ(runUpdate(), "EVENT_NEW_VERSION");
	tapAlertButton("btnOk");
	tick(10);
	EXPECT_EQ(updateEventName(news.back().event), std::string("EVENT_COMPLETE"));
	const std::pair<uint64_t, std::string> sizes[] = {
		{0, "0KB"}, {1, "1KB"}, {10485760, "10240KB"}, {10485761, "11MB"}};
	for(auto &[bytes, shown] : sizes)
		EXPECT_EQ(formatFileSize(bytes), shown);
}

TEST_F(HotUpdateTest, ProgressNeverExceeds100PercentWithWrongFileSizes)
{
	const struct {
		uint64_t done, total;
		int percent;
		const char *sizes;
	} cases[] = {{1536, 10240, 15, "1KB/10KB"}, {4096, 1024, 100, "4KB/1KB"}, {4096, 0, 0, "4KB/0KB"}};
	for(auto &each : cases) {
		const UpdateNews event{.event = UpdateEvent::EVENT_PROGRESS_OVERALL, .done = each.done, .total = each.total};
		EXPECT_EQ(int(event.downloadedPercent()), each.percent);
		EXPECT_EQ(event.progressText(), each.sizes);
	}
}

TEST_F(HotUpdateTest, RequiresSignaturesWhenAPublicKeyIsSet)
{
	uint8_t secret[ED25519_KEY_SIZE] = {1, 2, 3}, key[ED25519_KEY_SIZE], signature[ED25519_SIGNATURE_SIZE];
	ed25519_sha512_public_key(key, secret);
	const auto sign = [&](const std::string &page) {
		const std::string &content = offer.pages[page];
		ed25519_sha512_sign(key, secret, content.size(), reinterpret_cast<const uint8_t *>(content.data()), signature);
		offer.pages[page + ".sig"] = {signature, signature + sizeof signature};
	};
	std::string digits;
	for(const uint8_t byte : key)
		digits += "0123456789abcdef"[byte >> 4], digits += "0123456789abcdef"[byte & 15];
	const auto checkSigned = [&] {
		restartClient();
		the<GameCfg>().update_public_key = digits;
		return runUpdate();
	};
	EXPECT_EQ(checkSigned(), "EVENT_VERSION_ERR");
	sign("/release/update.txt");
	const std::pair<const char *, const char *> digests[] = {
		{"", "EVENT_NETWORK_ERR"}, // rejected without a SHA-256, as a CRC can be forged
		{"b8d829e1030630d9e823daa74adf632aba14166ca4cfc57ab3f8f81f5189c9dd", "EVENT_NETWORK_ERR"},
		{"9bfeecc2c0d7ae0c11f118cd49b249cc543537db31fd34d40882786d8bb9eaf2", "EVENT_COMPLETE"}};
	offer.manifest.files = {{"res/title.jpg", UpdateOffer::manifestEntry("new title", 2)}};
	for(auto &[digest, event] : digests) {
		offer.manifest.files["res/title.jpg"].sha256 = digest;
		offer.publish("1.1.11", "http://server");
		EXPECT_EQ(checkSigned(), "EVENT_VERSION_ERR"); // the signature is missing or belongs to the previous list
		sign("/cdn/list");
		EXPECT_EQ(checkSigned(), event);
	}
}

TEST_F(HotUpdateTest, GameConnectsOnlyWithUpToDateFiles)
{
	int connected = 0;
	const auto connect = [&] {
		the<ScreenLock>().lockScreen(); // callers lock the screen while they connect
		the<UpdateController>().check_version_before_connect([&] { connected++; });
		tick(2);
		return connected;
	};
	EXPECT_EQ(connect(), 0);
	tapAlertButton("btnOk");
	EXPECT_TRUE(the<GameMgr>().isResetRequested());

	restartClient();
	const auto pages = std::exchange(offer.pages, {});
	EXPECT_EQ(connect(), 0);
	offer.pages = pages;
	offer.manifest.files = package.files; // a newer revision with the same files needs no update
	offer.publish("1.1.12", "http://server");
	tapAlertButton("btnOk"); // retry
	tick(2);
	EXPECT_EQ(connected, 1);
	EXPECT_EQ(runUpdate(), "EVENT_ALREADY_NEW");
	the<GameCfg>().versionServer.clear();
	EXPECT_EQ(connect(), 2);
}

TEST_F(HotUpdateTest, DamagedFileListChangesNothingOutsideTheDeviceFolder)
{
	const char *const pieces[] = {"..", "../", "/",	 "{",	 "}",	"\"",	"\n",
								  "=",	",",   "-1", "1e99", "nan", "[1]=", "res/assets"};
	std::mt19937 random(1);
	const auto upTo = [&](size_t most) { return std::uniform_int_distribution<size_t>(0, most)(random); };
	const UpdateOffer whole = offer;
	std::set<std::string> events;
	for(int round = 0; round < 40; round++) {
		offer = whole;
		std::string &text = offer.pages[upTo(3) ? "/cdn/list" : "/release/update.txt"];
		for(size_t changes = upTo(3); changes <= 3; changes++)
			text.replace(upTo(text.size()), upTo(4), pieces[upTo(std::size(pieces) - 1)]);
		removeTree(files.path("device"));
		restartClient();
		the<Log>().onConsoleLine = [](const std::string &) {};
		events.insert(runUpdate());
		ASSERT_EQ(listDirectory(files.path("")), (Paths{"device", "package"})) << text;
		ASSERT_EQ(listDirectory(files.path("package")), (Paths{"res"})) << text;
	}
	EXPECT_TRUE(events.contains("EVENT_COMPLETE") && events.contains("EVENT_VERSION_ERR"));
}
