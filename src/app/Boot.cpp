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
}

void Boot::run()
{
	the<Errors>().onError = reportUncaughtError;
	if(Log::WRITES_FILE)
		the<Log>().openFile(the<Files>().writablePath() + "qel_debug.log");
	callSafely([&] {
		bootLog(record.booted ? "second time boot" : "first time boot");
		record.booted = true;
		chooseResources();
		setSearchPaths();
		the<MultiLang>().load();

		const Size visibleSize = the<Theatre>().visibleSize(), windowSize = the<Theatre>().windowSize();
		bootLog("origin size, w:%.2f, h:%.2f. lastsize width:%.2f, height:%.2f", windowSize.width, windowSize.height,
				visibleSize.width, visibleSize.height);
		const int64_t now = the<WallClock>().now();
		the<GameRandom>().seed(now);
		the<ShowRandom>().seed(now + 1);
		the<GameMgr>().go(record);
	});
}

void Boot::chooseResources()
{
	bootLog("boot from region %d", int(record.bootRegion));
	bootLog("flashPath=%s", the<Files>().writablePath());
	const auto readableManifest = readManifest(the<Files>().readFromPackage("res/assets").value_or(""));
	if(!readableManifest)
		bootLog("the packaged manifest res/assets is missing or can't be read");
	const AssetManifest packaged = readableManifest.value_or(AssetManifest());

	ScratchFolder::completeInterruptedInstallation();
	const BootRecord::Region region = chooseRegion(packaged);
	bootLog("select boot region %d", int(region));
	if(region == BootRecord::PACKAGED) {
		removeDownloadIfPackageChanged(packaged.revision);
	} else if(record.bootRegion == BootRecord::DOWNLOADED) {
		bootLog("already in flash region");
	} else {
		// The downloaded tree contains only data, no program. Its marker file confirms that this program can use the
		// tree.
		bootLog("jump to flash region");
		if(pathExists(the<Files>().writablePath() + "upd/src/core/main"))
			record.bootRegion = BootRecord::DOWNLOADED;
	}
}

// Also stores the manifest of the chosen resources in the record.
BootRecord::Region Boot::chooseRegion(const AssetManifest &packaged)
{
	record.filesinfo = packaged;
	const std::string path = the<Files>().writablePath() + "upd/res/assets";
	const auto text = readFile(path);
	if(!text) {
		bootLog("flash region is not present: %s", path);
		return BootRecord::PACKAGED;
	}
	auto downloaded = readManifest(*text);
	if(!downloaded) { // damaged by an interrupted write: use the packaged manifest
		bootLog("the downloaded manifest can't be read; it is set aside: %s.broken", path);
		renameFile(path, path + ".broken");
		return BootRecord::PACKAGED;
	}

	bootLog("rom revision:%s, flash revision:%s", packaged.revision, downloaded->revision);
	const bool isDownloadNewer = readVersion(packaged.revision).z < readVersion(downloaded->revision).z;
	if(!isDownloadNewer)
		return BootRecord::PACKAGED;
	record.filesinfo = std::move(*downloaded);
	return BootRecord::DOWNLOADED;
}

// Remembers the package's revision for the next start.
void Boot::removeDownloadIfPackageChanged(const std::string &revision)
{
	if(revision.empty())
		return; // without a readable manifest, the game can't tell whether the package has changed

	constexpr const char *KEY = "installed_rom_version";
	auto &store = the<KeyValueStore>();
	const std::string oldRevision = store.getString(KEY);
	const bool hasPackageChanged = !oldRevision.empty() && oldRevision != revision;
	if(hasPackageChanged) {
		bootLog("rom version change(old=%s, new=%s)", oldRevision, revision);
		removeDir(the<Files>().writablePath() + "upd");
	} else {
		bootLog("rom version unchange =>%s", revision);
	}
	store.setString(KEY, revision);
}

void Boot::setSearchPaths()
{
	std::vector<std::string> paths;
	for(const std::string &tree : {the<Files>().writablePath() + "upd/", the<Files>().packagePath()})
		for(const char *folder : {"src/", "res/", "res/ui/", "res/armature/"})
			paths.push_back(tree + folder);
	the<Files>().setSearchPaths(std::move(paths));
}

void Boot::removeDir(const std::string &path)
{
	if(!isDirectory(path)) // also false for links: the files behind them must not be deleted
		return;

	bootLog("removeDir %s, attr=directory", path);
	for(auto &name : listDirectory(path)) {
		const std::string entry = path + "/" + name;
		if(isDirectory(entry))
			removeDir(entry);
		else
			removeFile(entry);
	}

	std::string reason;
	if(removeDirectory(path, &reason))
		bootLog("remove dir(%s) ok", path);
	else
		bootLog("remove dir(%s) fail(%s)", path, reason);
}
