/*
 * A timer drives a small state machine over a sorted list of missing files. The callbacks of the
 * download service only record the outcome in the current entry; a later tick moves the file to
 * the downloaded tree or skips it, and advances the index. At the end of the list, the failed
 * files form the next pass, until none are left.
 */
#include "app/update/SilentDownload.h"
#include "app/Boot.h"
#include "app/PlatformSdk.h"
#include "app/update/StateDownload.h"
#include "app/update/VersionServer.h"
#include "core/Log.h"

namespace {
std::string tagText(const UpdateEntry &entry)
{
	return entry.tag ? std::to_string(*entry.tag) : "nil";
}

// Returns a number that is smaller for files that are downloaded earlier.
int downloadOrder(const UpdateEntry &entry)
{
	constexpr int SACRED_WEAPONS_TAG = 700;
	if(!entry.tag)
		return INT32_MAX;
	// Tags 3, 700 and none are sorted as 700, 3, none.
	return *entry.tag == SACRED_WEAPONS_TAG ? -1 : *entry.tag;
}
}

void SilentDownload::start()
{
	constexpr double TICK_SECONDS = 0.5;
	// Without the server's configuration the object stays uninitialized, so a later call can still
	// start the download.
	if(!isIncrementalPkg() || isInitialized || !the<VersionServer>().update_config)
		return;
	isInitialized = true;
	listMissingFiles();
	if(updateFileList.empty()) {
		ccinfo("silent update not required");
		return;
	}

	scratch.removeFolder();
	const auto onFileDone = [this](size_t) {
		// The index can't change during a download, because ticks do nothing in STATE_DOWNLOADING.
		// It therefore still points to the file that the service reports.
		Entry &entry = updateFileList[index];
		entry.state = DownloadState::STATE_DOWNLOADED;
		cclog(">> download complete. %s, tag=%s", entry.file, tagText(entry));
	};
	const auto onFailed = [this](const std::string &, int) {
		Entry &entry = updateFileList[index];
		entry.state = DownloadState::STATE_DOWNLOAD_FAIL;
		cclog(">> download fail. %s", entry.file);
	};
	downloadService.setListener({.onFileDone = onFileDone, .onFailed = onFailed});
	ticks = the<Timers>().every(TICK_SECONDS, [this](double dt) { tick(dt); });
}

void SilentDownload::listMissingFiles()
{
	for(auto &[path, file] : the<BootRecord>().filesinfo.files)
		if(isArmatureOrMap(path) && !isOnDevice(path))
			updateFileList.push_back({{file, path}});
	// A stable sort keeps the manifest's order among files with the same tag.
	std::stable_sort(updateFileList.begin(), updateFileList.end(),
					 [](auto &a, auto &b) { return downloadOrder(a) < downloadOrder(b); });
}

void SilentDownload::tick(double dt)
{
	// The delay also runs down while the download is paused or Wi-Fi is off, so waiting doesn't
	// start over afterwards.
	secondsToNextPass -= dt;
	if(!the<PlatformSdk>().is_wifi_connected()) {
		cclog("wifiConnnected is not connected");
		return;
	}
	if(secondsToNextPass > 0 || isPaused)
		return;
	if(index < updateFileList.size())
		continueDownload(updateFileList[index]);
	else
		retryFailedFiles();
}

void SilentDownload::continueDownload(Entry &entry)
{
	switch(entry.state) {
	case DownloadState::STATE_INIT: return startDownload(entry);
	case DownloadState::STATE_DOWNLOADING: return;
	case DownloadState::STATE_DOWNLOADED:
		moveToDownloadedTree(scratch.downloadPath(entry.file), entry.file);
		index++;
		return;
	case DownloadState::STATE_DOWNLOAD_FAIL: index++;
	}
}

void SilentDownload::startDownload(Entry &entry)
{
	downloadService.clear_queue();
	if(!downloadService.add_to_queue(createDownloadItem(entry, scratch.downloadPath(entry.file))))
		return; // the service accepts no file while it is still running; the next tick tries again
	cclog(">> start download %s, tag=%s", entry.file, tagText(entry));
	entry.state = DownloadState::STATE_DOWNLOADING;
	downloadService.start();
}

void SilentDownload::retryFailedFiles()
{
	// The count before the removal shows below whether this pass finished any file.
	const size_t oldCount = updateFileList.size();
	std::erase_if(updateFileList, [](auto &entry) { return entry.state == DownloadState::STATE_DOWNLOADED; });
	index = 0;
	if(updateFileList.empty()) {
		cclog("silent update complete");
		ticks.stop();
		return;
	}
	for(auto &entry : updateFileList) {
		cclog(">> reprocess %s", entry.file);
		entry.state = DownloadState::STATE_INIT;
	}

	constexpr double MIN_DELAY = 10, MAX_DELAY = 1800; // seconds
	const bool hasAnySucceeded = updateFileList.size() != oldCount;
	// Passes without success wait 10, 20, 40 and so on up to 1280, then 1800 seconds. The lower
	// limit is needed to leave 0, which doubling can't do. After a success the delay is 0 again,
	// and the next pass starts with the next tick on Wi-Fi.
	passDelay = hasAnySucceeded ? 0 : std::clamp(passDelay * 2, MIN_DELAY, MAX_DELAY);
	secondsToNextPass = passDelay;
}
