#include "app/update/StateDownload.h"
#include "app/PlatformSdk.h"
#include "app/update/VersionServer.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "ui/AlertManager.h"
#include <set>

DownloadService::Item createDownloadItem(const UpdateEntry &entry, const std::string &localPath)
{
	const UpdateDescription &config = *the<VersionServer>().update_config;
	const auto below = [&](const std::string &root) {
		return root.empty() ? root : fileUrl(root, entry.file, entry.rev);
	};
	return {below(config.root_path), below(config.secondary_root_path), entry.size, localPath, entry.crc, entry.sha256};
}

std::string formatFileSize(uint64_t bytes)
{
	const auto whole = [&](uint64_t unit) { return (bytes + unit - 1) / unit; };
	const uint64_t megabytes = whole(1 << 20);
	return megabytes > 10 ? std::to_string(megabytes) + "MB" : std::to_string(whole(1 << 10)) + "KB";
}

void StateDownload::download()
{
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
	const std::set<std::string> done(scratch.downloadedFiles().begin(), scratch.downloadedFiles().end());
	std::erase_if(files, [&](auto &entry) {
		if(done.contains(entry.file))
			cclog("delete from update list=>%s", entry.file);
		return done.contains(entry.file);
	});
}

void StateDownload::fillDownloadQueue()
{
	for(auto &entry : files)
		downloadService.add_to_queue(createDownloadItem(entry, scratch.downloadPath(entry.file)));
	downloadService.setListener(
		{.onProgress =
			 [](uint64_t done, uint64_t total) {
				 triggerEvent({.event = UpdateEvent::EVENT_PROGRESS_OVERALL, .done = done, .total = total});
			 },
		 .onFileDone = [this](size_t place) { scratch.markDownloaded(files[place].file); },
		 .onDone = [this] { installDownloadedFiles(); },
		 .onFailed =
			 [](const std::string &url, int status) {
				 cclog("download file error(%s), error code=%d", url, status);
				 changeTo<StateGeneralErr>(UpdateEvent::EVENT_NETWORK_ERR);
			 }});
}

void StateDownload::askForMobileData()
{
	const std::string size = formatFileSize(downloadService.calcTotalSize());
	showAlert(AlertOKCancel{.content = text(mobileDataQuestionKey(), size),
							.inFights = true,
							.okCallback = whileCurrent([this] { start(); }),
							.cancelCallback = whileCurrent([this] { cancel(); })});
}

void StateDownload::start()
{
	triggerEvent({UpdateEvent::EVENT_STARTDOWN});
	downloadService.start();
}
