/*
 * Downloads a queue of files one after another and checks each one. A timer started by start()
 * calls check_download, which begins the current item, and onAnswer later moves currentIndex on or
 * ends the download. The queue can't grow while `started` is set, so the total size and the index
 * stay valid. The listener hears of progress, each finished file and the end.
 */
#include "app/update/DownloadService.h"
#include "app/update/Signature.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include "engine/Http.h"
#include "engine/Signal.h"
#include "features/system/SweerController.h"

namespace {
// The size limit of a download. File lists may be slightly wrong about sizes, but no server may fill up the device.
int64_t maxDownloadSize(uint64_t size)
{
	// A listed size of 1000000 allows 3048576 bytes. The added 1 MiB leaves room for small files
	// and for a listed size of 0.
	return 2 * size + (1 << 20);
}

// A CRC is easy to forge, so signed updates are also checked by their SHA-256.
bool matchesSha256(const DownloadService::Item &item)
{
	// Without a public key the first condition is true, and the file isn't hashed at all.
	if(the<GameCfg>().update_public_key.empty() || sha256OfFile(item.local_path) == item.sha256)
		return true;
	ccerr("the SHA-256 of %s differs from the signed file list", item.url);
	return false;
}

bool matchesCrc(const DownloadService::Item &item)
{
	// A file without a listed CRC passes this check.
	if(!item.crc)
		return true;
	const auto crc = fileCrc32(item.local_path);
	if(crc == item.crc)
		return true;
	const std::string details = fillPlaceholders("file=%s, localCRC=%s, expectedCRC=%d",
												 {item.local_path, crc ? std::to_string(*crc) : "nil", *item.crc});
	ccinfo("download file error.%s", details);
	the<SweerController>().curl_report_diagnostic_log("download_file_error_crc", details);
	return false;
}
}

bool DownloadService::add_to_queue(Item item)
{
	if(started)
		return false;
	queue.push_back(std::make_shared<Item>(std::move(item)));
	return true;
}

uint64_t DownloadService::calcTotalSize() const
{
	uint64_t sum = 0;
	for(auto &item : queue)
		sum += item->file_size;
	return sum;
}

bool DownloadService::start()
{
	constexpr double CHECK_INTERVAL = 0.2; // seconds
	if(queue.empty() || started)
		return false;
	started = true;
	totalBytes = calcTotalSize();
	downloadedBytes = 0;
	currentIndex = 0;
	ticks = the<Timers>().every(CHECK_INTERVAL, [this](double) { check_download(); });
	return true;
}

void DownloadService::check_download()
{
	// True after the last file and also after a failure, which moves the index to the end.
	// `started` stays set until this tick, so start() and add_to_queue refuse until then.
	const bool hasEnded = currentIndex >= queue.size();
	if(hasEnded) {
		started = false;
		ticks.stop();
		return;
	}

	const ItemPtr item = queue[currentIndex];
	// The current file is still being downloaded, so this tick has nothing to do. This keeps it to
	// one file at a time.
	if(item->state != DownloadState::STATE_INIT)
		return;
	item->state = DownloadState::STATE_DOWNLOADING;
	makeDirectories(dirname(item->local_path));
	download_one_item(item, item->url);
}

void DownloadService::download_one_item(const ItemPtr &item, const std::string &url)
{
	const std::weak_ptr<Item> weakItem = item; // expires when the queue is cleared or destroyed
	const auto onProgress = [this, weakItem](int64_t receivedBytes) {
		// downloadedBytes covers only finished files, so the bytes of the current one are added
		// for the report.
		if(!weakItem.expired())
			callIfSet(listener.onProgress, downloadedBytes + receivedBytes, totalBytes);
	};
	const auto onComplete = [this, weakItem, url](const HttpAnswer &answer) {
		// The lock keeps the item alive while onAnswer runs, even if a listener clears the queue.
		const auto item = weakItem.lock();
		if(item)
			onAnswer(item, url, answer.status);
	};

	the<Http>().perform({.url = url,
						 .maxRedirects = 1,
						 .maxBytes = maxDownloadSize(item->file_size),
						 .saveTo = item->local_path,
						 .progress = onProgress,
						 .complete = onComplete});
}

void DownloadService::onAnswer(const ItemPtr &item, const std::string &url, int status)
{
	if(status == 200) {
		const bool isSaved = flushToDisk(item->local_path); // so that the file survives a power failure
		// Stops at the first check that fails, so the SHA-256 is computed only for files with a
		// matching CRC. A failure here is reported with status 0, since the request itself
		// succeeded.
		if(isSaved && matchesCrc(*item) && matchesSha256(*item))
			onFileDownloaded(*item);
		else
			onFileFailed(*item, 0);
		return;
	}

	the<SweerController>().curl_report_diagnostic_log("download_file_error",
													  fillPlaceholders("url=%s,err_code=%d", {url, status}));
	// The comparison of the URLs allows one fallback only, because the second attempt runs with
	// the secondary URL itself.
	const bool canTrySecondUrl = !item->secondary_url.empty() && url != item->secondary_url;
	if(!canTrySecondUrl)
		return onFileFailed(*item, status);
	ccinfo("rollback to secondary_url=>%s", item->secondary_url);
	// The item stays in the downloading state, so the timer doesn't start it again.
	download_one_item(item, item->secondary_url);
}

void DownloadService::onFileDownloaded(Item &item)
{
	item.state = DownloadState::STATE_DOWNLOADED;
	downloadedBytes += item.file_size;
	const size_t finishedIndex = currentIndex;
	currentIndex++;
	// Determined before the listeners run, as their code might change the queue.
	const bool isLast = currentIndex == queue.size();
	callIfSet(listener.onProgress, downloadedBytes, totalBytes);
	callIfSet(listener.onFileDone, finishedIndex);
	if(isLast)
		callIfSet(listener.onDone);
}

// One failed file ends the whole download, and the files after it aren't tried. The next tick then
// stops the timer.
void DownloadService::onFileFailed(Item &item, int status)
{
	currentIndex = queue.size(); // ends the download
	item.state = DownloadState::STATE_DOWNLOAD_FAIL;
	callIfSet(listener.onFailed, item.url, status);
}
