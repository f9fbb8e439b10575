/*
 * Checks how a client whose package lacks some listed files gets them, either on request for a
 * scene or feature, or in the background. The fixture offers the missing files on a fake server,
 * restarts the client as a small package and forgets the requests made so far. The tests then call
 * the UpdateController, let time pass with tick(), and compare the callback count, the download
 * screen and the requested paths. Nothing is downloaded without ticks, so the moments between two
 * ticks are where a test can change the server, the platform or the alerts.
 */
#include "AlertHand.h"
#include "app/UpdateTest.h"
#include "app/update/UpdateIncFileLayer.h"
#include "core/Enums.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "features/role/RoleController.h"
#include "scene/SceneEvents.h"
#include "ui/ScreenLock.h"

using Paths = std::vector<std::string>;

namespace {
// A small package: its manifest lists animations and maps that have to be downloaded when they are needed.
struct OnDemandTest : UpdateTest {
	OnDemandTest()
	{
		// Paths that the package's manifest lists but the device lacks. The tag groups files: the
		// four files with tag 1 are fetched together for scene 200, although its entry names just
		// armature 1. Files without a tag come last in the background.
		const struct {
			const char *path;
			std::optional<int> tag;
		} missingFiles[] = {
			{"res/armature/1.ExportJson", 1}, {"res/armature/10.png", 1}, {"res/armature/10.plist", 1},
			{"res/armature/2.ExportJson", 1}, {"res/armature/3.png", 2},  {"res/armature/30901.png", 700},
			{"res/map/sky.png", {}},		  {"res/map/far.png", {}},	  {"res/map/200.tmx", 3}};
		for(auto &file : missingFiles) {
			// The content of a file is its own path, so a test can tell from the content that the
			// right file was installed.
			offer.addFile(file.path, file.path);
			package.files[file.path] = UpdateOffer::manifestEntry(file.path, 1, file.tag);
		}

		// Leads from armature 1 to the picture 10.png, whose name doesn't follow from the
		// armature's number. The manifest below then makes scene 200 need armature 1 and sky.png.
		addPackagedFile("res/json_png", "return {[\"1\"]={[1]=\"10.png\"}, [\"3\"]={}}");
		addPackagedFile("res/manifest", "return {scenes={[\"200\"]={armature={\"1\"}, image={\"sky.png\"}}}}");
		offer.publish("1.1.10", "http://server");
		restartWithSmallPackage();
	}

	void restartWithSmallPackage()
	{
		restartClient();
		the<GameCfg>().pkg_type = PkgType::eIncrementalPkg;
		runUpdate();
		// Drops the requests of the update itself, so that downloadedPaths() later shows just what
		// a test caused.
		http->requests.clear();
		the<GameMgr>().createGame();
	}

	static bool isDownloadScreenOpen() // whether the download screen blocks the player
	{
		return std::ranges::any_of(the<GameMgr>().getGameScene()->children(),
								   [](Node *node) { return dynamic_cast<UpdateIncFileLayer *>(node); });
	}

	int readyCalls = 0; // how often the callback was called
	// Counts in the fixture, so one callback can be passed to several requests, and readyCalls
	// adds them up.
	std::function<void()> onReady = [this] { readyCalls++; };
};
}

TEST_F(OnDemandTest, SceneIsEnteredAfterItsFilesAreDownloaded)
{
	the<UpdateController>().check_res_by_scene(100, onReady);
	EXPECT_EQ(readyCalls, 1); // scene 100 isn't listed, so nothing is missing

	int touches = 0;
	the<GameMgr>().getGameScene()->addTouchListener({.began = [&](const Touch &) {
		touches++;
		return true;
	}});
	const auto touch = [&] {
		the<Input>().touchBegan(1, {5, 5});
		the<Input>().touchEnded(1, {5, 5});
		tick(0.1);
	};
	tick(1);

	the<UpdateController>().check_res_by_scene(200, onReady);
	// The download has to keep the player blocked by its own means: after this unlock the tap
	// below must still not reach the scene.
	the<ScreenLock>().unlockScreen(); // as any late reply of the server does
	touch();
	EXPECT_EQ(readyCalls, 1);
	EXPECT_EQ(touches, 0);

	tick(10);
	touch();
	EXPECT_EQ(readyCalls, 2);
	EXPECT_EQ(touches, 1);
	// Six of the nine missing files. 3.png, 30901.png and far.png aren't needed by this scene and
	// stay away.
	EXPECT_EQ(downloadedPaths(),
			  (Paths{"/cdn/res/armature/1.ExportJson", "/cdn/res/armature/10.plist", "/cdn/res/armature/10.png",
					 "/cdn/res/armature/2.ExportJson", "/cdn/res/map/200.tmx", "/cdn/res/map/sky.png"}));
	EXPECT_TRUE(the<Files>().has("armature/10.png"));

	// Everything is installed now, so the callback comes within the call, without a tick.
	the<UpdateController>().check_res_by_scene(200, onReady);
	EXPECT_EQ(readyCalls, 3);
}

TEST_F(OnDemandTest, DownloadsSacredWeaponsOnceTheyAreUnlocked)
{
	// The function isn't open yet, so its missing file doesn't matter and the callback comes at
	// once.
	the<UpdateController>().check_sacred_weapon_skill_armature(onReady);
	EXPECT_EQ(readyCalls, 1);

	the<RoleController>().setOpenFunctions({FunctionIDS::SacredWeapon});
	the<UpdateController>().check_sacred_weapon_skill_armature(onReady);
	tick(5);
	EXPECT_EQ(readyCalls, 2);
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/armature/30901.png"}));

	// A full package doesn't look for missing files: the callback comes at once even though the
	// downloaded file has just been deleted.
	the<GameCfg>().pkg_type = PkgType::eFullPkg;
	removeTree(files.path("device/upd"));
	the<UpdateController>().check_sacred_weapon_skill_armature(onReady);
	EXPECT_EQ(readyCalls, 3);
}

TEST_F(OnDemandTest, FailedDownloadCanBeRetriedOrCancelled)
{
	const auto completePages = offer.pages;
	// The server answers 404 for this one file, while the other five arrive.
	offer.pages.erase("/cdn/res/map/sky.png");
	the<UpdateController>().check_res_by_scene(200, onReady);
	tick(5);
	EXPECT_EQ(readyCalls, 0);

	http->requests.clear();
	offer.pages = completePages;
	files.preventFolderCreation("device/upd/res/map"); // files can be downloaded, but not installed
	tapAlertButton("btnOk");
	tick(5);
	EXPECT_EQ(readyCalls, 0);
	// The retry asks for the failed file alone; the five that had arrived before aren't requested
	// again.
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/map/sky.png"}));

	// Removes the obstacle to the folder, so that the next retry can install the file.
	removeTree(files.path("device/upd/res/map"));
	tapAlertButton("btnOk");
	tick(5);
	EXPECT_EQ(readyCalls, 1);
	EXPECT_FALSE(isDownloadScreenOpen());

	// Makes the files missing again. On the platform `other` the download doesn't start by itself
	// but waits for the answer to an alert.
	removeTree(files.path("device/upd"));
	device->kind = TargetPlatform::other;
	the<UpdateController>().check_res_by_scene(200, onReady);
	EXPECT_TRUE(isDownloadScreenOpen());
	tapAlertButton("btnCancel");
	tick(1);
	EXPECT_FALSE(isDownloadScreenOpen());
	EXPECT_EQ(readyCalls, 1);
}

TEST_F(OnDemandTest, DownloadIsCancelledByAnotherAlertOrASceneChange)
{
	device->kind = TargetPlatform::other;
	the<UpdateController>().check_res_by_scene(200, onReady);
	tick(1);
	EXPECT_TRUE(isDownloadScreenOpen());
	// A different alert takes the place of the question about the download, which counts as a
	// refusal.
	showAlert(AlertOK{.content = "something else"});
	tick(1);
	tapAlertButton("btnOk");
	tick(1);
	EXPECT_FALSE(isDownloadScreenOpen());

	device->kind = TargetPlatform::windows;
	the<UpdateController>().check_res_by_scene(200, onReady);
	the<Event>().Trigger(ON_ENTER_SCENE_PREPARE, 100); // the player enters another scene during the download
	// The scene change closes the screen at once, without a tick. The ten seconds below would be
	// enough for the whole download, so a callback that survived would show up.
	EXPECT_FALSE(isDownloadScreenOpen());
	tick(10);
	EXPECT_EQ(readyCalls, 0);
}

TEST_F(OnDemandTest, OnlyTheLastDownloadRequestCallsBack)
{
	int firstRequestCalls = 0;
	device->kind = TargetPlatform::other;
	the<UpdateController>().check_res_by_scene(200, [&] { firstRequestCalls++; });
	// The first request is now waiting for the answer to its alert.
	tick(0.5);

	device->kind = TargetPlatform::windows;
	the<UpdateController>().check_res_by_scene(200, onReady);
	tick(10);
	// Agreeing to the outdated alert must neither revive the first request nor call the second
	// callback again.
	tapAlertButton("btnOk"); // the alert for the first request is still open
	tick(10);
	EXPECT_EQ(readyCalls, 1);
	EXPECT_EQ(firstRequestCalls, 0);
	EXPECT_FALSE(isDownloadScreenOpen());
}

TEST_F(OnDemandTest, DownloadFailsWithoutAServerAddress)
{
	// Has to come before the restart, because the client learns the download address from
	// update.txt during its update.
	offer.pages.clear();
	restartWithSmallPackage();
	the<UpdateController>().start_silent_update();
	the<UpdateController>().check_res_by_scene(200, onReady);
	tick(3);

	EXPECT_TRUE(isDownloadScreenOpen());
	tapAlertButton("btnCancel");
	EXPECT_FALSE(isDownloadScreenOpen());
	EXPECT_EQ(readyCalls, 0);
	EXPECT_EQ(downloadedPaths(), Paths());
}

TEST_F(OnDemandTest, UrgentDownloadsComeBeforeBackgroundDownloads)
{
	// The background download is started first on purpose: the scene's request must overtake it.
	the<UpdateController>().start_silent_update();
	the<UpdateController>().check_res_by_scene(200, onReady);
	while(readyCalls == 0)
		tick(0.1);
	// Exactly the six files of scene 200, so no background file was fetched in between.
	EXPECT_EQ(downloadedPaths().size(), 6u);
	tick(30);
	EXPECT_TRUE(the<Files>().has("map/far.png"));
}

TEST_F(OnDemandTest, HotUpdateSkipsFilesThatASmallPackageLeftOut)
{
	addPackagedFile("res/map/near.png", "near");
	addPackagedFile("res/map/same.png", "same");
	restartWithSmallPackage();

	offer.addFile("res/map/near.png", "nearer");
	offer.addFile("res/map/same.png", "same");
	offer.addFile("res/map/far.png", "farther"); // is not on the device
	offer.addFile("res/armature/4.png", "of the first group");
	// addFile() sets no tag, so it is added here, before publish() writes the list.
	offer.manifest.files["res/armature/4.png"].tag = 1;
	offer.addFile("res/ini/b.ini", "b");
	offer.publish("1.1.11", "http://server");

	EXPECT_EQ(runUpdate(), "EVENT_COMPLETE");
	// same.png is skipped because its content is unchanged, and far.png because the device never
	// had it. 4.png is also new to the device, but has tag 1 and is loaded.
	EXPECT_EQ(downloadedPaths(), (Paths{"/cdn/res/armature/4.png", "/cdn/res/ini/b.ini", "/cdn/res/map/near.png"}));
}

TEST_F(OnDemandTest, DownloadsMissingFilesInTheBackground)
{
	offer.pages.erase("/cdn/res/armature/3.png");
	files.write("device/tmp_silent/pkg/res/map/left", "by the run before");
	the<UpdateController>().start_silent_update();
	// Starting clears what an earlier run left in the temporary folder.
	EXPECT_FALSE(pathExists(files.path("device/tmp_silent/pkg/res/map/left")));

	the<UpdateController>().pause_silent_update();
	tick(5);
	the<UpdateController>().resume_silent_update();
	// Resuming isn't enough: on this platform the background download still holds back.
	device->kind = TargetPlatform::other;
	tick(5);
	EXPECT_EQ(downloadedPaths(), Paths());

	device->kind = TargetPlatform::windows;
	tick(30);

	// Tag 700 comes first, then the tags 1, 2 and 3, then the files without a tag; within a group
	// the order is by path.
	const Paths expectedOrder = {
		"/cdn/res/armature/30901.png", "/cdn/res/armature/1.ExportJson", "/cdn/res/armature/10.plist",
		"/cdn/res/armature/10.png",	   "/cdn/res/armature/2.ExportJson", "/cdn/res/armature/3.png",
		"/cdn/res/map/200.tmx",		   "/cdn/res/map/far.png",			 "/cdn/res/map/sky.png"};
	const Paths downloads = downloadedPaths();
	// There may be more downloads than expected, since 3.png fails and is tried again after the
	// others.
	ASSERT_GE(downloads.size(), expectedOrder.size());
	EXPECT_EQ(Paths(downloads.begin(), downloads.begin() + expectedOrder.size()), expectedOrder);
	EXPECT_EQ(readFromDevice("upd/res/map/sky.png"), "res/map/sky.png");

	tick(3600); // one file is missing on the server, and the retries become rarer
	EXPECT_LT(downloadedPaths().size(), 20u);

	offer.addFile("res/armature/3.png", "res/armature/3.png");
	tick(3600);
	EXPECT_TRUE(the<Files>().has("armature/3.png"));

	// Once nothing is missing, the background download stops asking the server.
	http->requests.clear();
	tick(3600);
	EXPECT_EQ(downloadedPaths(), Paths());
}
