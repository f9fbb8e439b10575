/*
 * Runs the download that the derived states share. Files that the scratch folder already holds are
 * dropped from the list, and the rest are queued. The download starts at once on Wi-Fi, otherwise
 * after the player agrees. From then on the callbacks of the service drive the state: they report
 * progress, record finished files, and lead to the installation or to the error state.
 */
#include "app/update/StateDownload.h"
#include "app/PlatformSdk.h"
#include "app/update/VersionServer.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "ui/AlertManager.h"
#include <set>

// The caller must make sure that update_config is set, since it is dereferenced here.
DownloadService::Item createDownloadItem(const UpdateEntry &entry, const std::string &localPath)
{
	const UpdateDescription &config = *the<VersionServer>().update_config;
	const std::string url = config.root_path.empty() ? "" : fileUrl(config.root_path, entry.file, entry.rev);
	std::string secondaryUrl;
	if(!config.secondary_root_path.empty())
		secondaryUrl = fileUrl(config.secondary_root_path, entry.file, entry.rev);
	return {url, secondaryUrl, entry.size, localPath, entry.crc, entry.sha256};
}

std::string formatFileSize(uint64_t bytes)
{
	constexpr uint64_t KILOBYTE = 1 << 10, MEGABYTE = 1 << 20;
	// Rounds up, so that 1 byte is shown as 1KB. Exactly 10 MB gives 10, which isn't above the
	// limit, and is shown as 10240KB; one byte more gives 11MB.
	const auto roundUp = [&](uint64_t unit) { return (bytes + unit - 1) / unit; };
	if(roundUp(MEGABYTE) > 10)
		return std::to_string(roundUp(MEGABYTE)) + "MB";
	return std::to_string(roundUp(KILOBYTE)) + "KB";
}

void StateDownload::download()
{
	// This must come first, because it decides which earlier files are still valid and can be
	// skipped.
	scratch.prepareFor(manifest);
	skipDownloadedFiles();
	if(files.empty())
		return installDownloadedFiles();
	fillDownloadQueue();
	prepare();
	if(the<PlatformSdk>().is_wifi_connected())
		start();
	else
		askForMobileData();
}

void StateDownload::skipDownloadedFiles()
{
	const std::set<std::string> downloadedFiles(scratch.downloadedFiles().begin(), scratch.downloadedFiles().end());
	std::erase_if(files, [&](auto &entry) {
		const bool isDownloaded = downloadedFiles.contains(entry.file);
		if(isDownloaded)
			cclog("delete from update list=>%s", entry.file);
		return isDownloaded;
	});
}

void StateDownload::fillDownloadQueue()
{
	// The list must not change while the download runs, or the wrong file would be marked as
	// downloaded.
	for(auto &entry : files) // each file has the same index in the queue, see `onFileDone` below
		downloadService.add_to_queue(createDownloadItem(entry, scratch.downloadPath(entry.file)));

	const auto onProgress = [](uint64_t doneBytes, uint64_t totalBytes) {
		triggerEvent({.event = UpdateEvent::EVENT_PROGRESS_OVERALL, .done = doneBytes, .total = totalBytes});
	};
	const auto onFailed = [](const std::string &url, int status) {
		cclog("download file error(%s), error code=%d", url, status);
		changeTo<StateGeneralErr>(UpdateEvent::EVENT_NETWORK_ERR);
	};
	downloadService.setListener({.onProgress = onProgress,
								 .onFileDone = [this](size_t index) { scratch.markDownloaded(files[index].file); },
								 .onDone = [this] { installDownloadedFiles(); },
								 .onFailed = onFailed});
}

void StateDownload::askForMobileData()
{
	// The queue holds only the remaining files, so the player is asked about what is still to be
	// loaded.
	const std::string size = formatFileSize(downloadService.calcTotalSize());
	showAlert(AlertOKCancel{.content = text(mobileDataQuestionKey(), size),
							.inFights = true,
							.okCallback = whileCurrent([this] { start(); }),
							.cancelCallback = whileCurrent([this] { cancel(); })});
}

void StateDownload::start()
{
	// Sent before the service starts, so that it precedes all progress events.
	triggerEvent({UpdateEvent::EVENT_STARTDOWN});
	downloadService.start();
}
