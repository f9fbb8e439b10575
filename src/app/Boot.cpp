#include "app/Boot.h"
#include "app/GameMgr.h"
#include "app/update/ScratchFolder.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Random.h"
#include "core/WallClock.h"
#include "engine/Errors.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"

// Updates are installed in the folder "upd". Its files always hide the packaged files of the same name. Only the
// manifest is chosen here. In the log, "rom" and region 0 are the package, "flash" and region 1 the downloaded files.

namespace {
template <class... Values> void bootLog(const char *pattern, const Values &...values)
{
	the<Log>().printToConsole("[main] " + fillPlaceholders(pattern, std::initializer_list<Value>{Value(values)...}));
}

// Reports the uncaught exceptions of all callbacks.
void reportUncaughtError(const std::string &message)
{
	const std::string separator(40, '-');
	const std::string report = "uncaught error: " + message + "\n" + exceptionStackTrace();
	bootLog("%s", separator);
	bootLog("%s", report);
	bootLog("%s", separator);
	the<Log>().reportError(report);
}

std::string downloadFolder()
{
	return the<Files>().writablePath() + "upd";
}

// ---------------------------------------------------------------- choosing the manifest

// Returns an empty manifest if the package has none.
AssetManifest readPackagedManifest()
{
	const auto manifest = readManifest(the<Files>().readFromPackage("res/assets").value_or(""));
	if(!manifest)
		bootLog("the packaged manifest res/assets is missing or can't be read");
	return manifest.value_or(AssetManifest());
}

std::optional<AssetManifest> readDownloadedManifest()
{
	const std::string path = downloadFolder() + "/res/assets";
	const auto text = readFile(path);
	if(!text) {
		bootLog("flash region is not present: %s", path);
		return {};
	}
	auto manifest = readManifest(*text);
	if(!manifest) { // damaged by an interrupted write
		bootLog("the downloaded manifest can't be read; it is set aside: %s.broken", path);
		renameFile(path, path + ".broken");
	}
	return manifest;
}

// Compares only the last number. tools/manifest.py raises it with every change of the files, so 1.9.30 is newer than
// 2.0.29.
bool isDownloadNewer(const AssetManifest &packaged, const AssetManifest &downloaded)
{
	bootLog("rom revision:%s, flash revision:%s", packaged.revision, downloaded.revision);
	return readVersion(packaged.revision).z < readVersion(downloaded.revision).z;
}

void deleteFolder(const std::string &path)
{
	if(!isDirectory(path)) // also false for links: the files behind them must not be deleted
		return;

	bootLog("removeDir %s, attr=directory", path);
	for(auto &name : listDirectory(path)) {
		const std::string entry = path + "/" + name;
		if(isDirectory(entry))
			deleteFolder(entry);
		else
			removeFile(entry);
	}

	std::string reason;
	if(removeDirectory(path, &reason))
		bootLog("remove dir(%s) ok", path);
	else
		bootLog("remove dir(%s) fail(%s)", path, reason);
}

// After the installation of a newer package, older downloaded files must not hide its files. Remembers the package's
// revision for the next start.
void removeDownloadIfPackageChanged(const std::string &revision)
{
	if(revision.empty())
		return; // without a readable manifest, the game can't tell whether the package has changed

	constexpr const char *KEY = "installed_rom_version";
	auto &store = the<KeyValueStore>();
	const std::string oldRevision = store.getString(KEY);
	const bool hasPackageChanged = !oldRevision.empty() && oldRevision != revision;
	if(hasPackageChanged) {
		bootLog("rom version change(old=%s, new=%s)", oldRevision, revision);
		deleteFolder(downloadFolder());
	} else {
		bootLog("rom version unchange =>%s", revision);
	}
	store.setString(KEY, revision);
}

void enterDownloadedRegion(BootRecord &record)
{
	if(record.bootRegion == BootRecord::DOWNLOADED)
		return bootLog("already in flash region");
	bootLog("jump to flash region");
	const std::string marker = downloadFolder() + "/src/core/main"; // only decides which region the log names
	if(pathExists(marker))
		record.bootRegion = BootRecord::DOWNLOADED;
}

void chooseManifest(BootRecord &record)
{
	const AssetManifest packaged = readPackagedManifest();
	ScratchFolder::completeInterruptedInstallation();
	const auto downloaded = readDownloadedManifest();

	if(downloaded && isDownloadNewer(packaged, *downloaded)) {
		bootLog("select boot region %d", int(BootRecord::DOWNLOADED));
		record.filesinfo = *downloaded;
		enterDownloadedRegion(record);
	} else {
		bootLog("select boot region %d", int(BootRecord::PACKAGED));
		record.filesinfo = packaged;
		removeDownloadIfPackageChanged(packaged.revision);
	}
}

// ---------------------------------------------------------------- starting the game

void setSearchPaths()
{
	std::vector<std::string> paths;
	for(const std::string &tree : {downloadFolder() + "/", the<Files>().packagePath()})
		for(const char *folder : {"src/", "res/", "res/ui/", "res/armature/"})
			paths.push_back(tree + folder);
	the<Files>().setSearchPaths(std::move(paths));
}

void logWindowSize()
{
	const Size visibleSize = the<Theatre>().visibleSize(), windowSize = the<Theatre>().windowSize();
	bootLog("origin size, w:%.2f, h:%.2f. lastsize width:%.2f, height:%.2f", windowSize.width, windowSize.height,
			visibleSize.width, visibleSize.height);
}

void seedRandomNumbers()
{
	const int64_t now = the<WallClock>().now();
	the<GameRandom>().seed(now);
	the<ShowRandom>().seed(now + 1);
}
}

void bootGame(BootRecord &record)
{
	the<Errors>().onError = reportUncaughtError;
	if(Log::WRITES_FILE)
		the<Log>().openFile(the<Files>().writablePath() + "qel_debug.log");

	callSafely([&] {
		bootLog(record.booted ? "second time boot" : "first time boot");
		bootLog("boot from region %d", int(record.bootRegion));
		bootLog("flashPath=%s", the<Files>().writablePath());
		record.booted = true;

		chooseManifest(record);
		setSearchPaths();
		the<MultiLang>().load();
		logWindowSize();
		seedRandomNumbers();
		the<GameMgr>().go(record);
	});
}
