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
constexpr double TICK = 0.2; // seconds between two checks of the queue

// The size limit of a download. File lists may be slightly wrong about sizes, but no server may fill up the device.
int64_t maxDownloadSize(uint64_t size)
{
	return 2 * size + (1 << 20);
}

// A CRC is easy to forge, so signed updates are also checked by their SHA-256.
bool matchesSha256(const DownloadService::Item &item)
{
	if(the<GameCfg>().update_public_key.empty() || sha256OfFile(item.local_path) == item.sha256)
		return true;
	ccerr("the SHA-256 of %s differs from the signed file list", item.url);
	return false;
}

bool matchesCrc(const DownloadService::Item &item)
{
	if(!item.crc)
		return true;
	const auto crc = fileCrc32(item.local_path);
	if(crc == item.crc)
		return true;
	const std::string what = fillPlaceholders("file=%s, localCRC=%s, expectedCRC=%d",
											  {item.local_path, crc ? std::to_string(*crc) : "nil", *item.crc});
	ccinfo("download file error.%s", what);
	the<SweerController>().curl_report_diagnostic_log("download_file_error_crc", what);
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
	if(queue.empty() || started)
		return false;
	started = true;
	total = calcTotalSize();
	done = 0;
	currentIndex = 0;
	ticks = the<Timers>().every(TICK, [this](double) { check_download(); });
	return true;
}

void DownloadService::check_download()
{
	if(currentIndex >= queue.size()) {
		started = false;
		ticks.stop();
		return;
	}
	const Waiting item = queue[currentIndex];
	if(item->state != DownloadState::STATE_INIT)
		return;
	item->state = DownloadState::STATE_DOWNLOADING;
	makeDirectories(dirname(item->local_path));
	download_one_item(item, item->url);
}

void DownloadService::download_one_item(const Waiting &item, const std::string &url)
{
	const std::weak_ptr<Item> waiting = item; // expires when the queue is cleared or destroyed
	the<Http>().perform({.url = url,
						 .maxRedirects = 1,
						 .maxBytes = maxDownloadSize(item->file_size),
						 .saveTo = item->local_path,
						 .progress =
							 [this, waiting](int64_t received) {
								 if(waiting.lock())
									 callIfSet(listener.onProgress, done + received, total);
							 },
						 .complete =
							 [this, waiting, url](const HttpAnswer &answer) {
								 if(const auto still = waiting.lock())
									 onAnswer(*still, url, answer.status);
							 }});
}

void DownloadService::onAnswer(Item &item, const std::string &url, int status)
{
	if(status == 200) // flushed to disk, so that the file survives a power failure
		return flushToDisk(item.local_path) && matchesCrc(item) && matchesSha256(item) ? onFileDownloaded(item)
																					   : onFileFailed(item, 0);
	the<SweerController>().curl_report_diagnostic_log("download_file_error",
													  fillPlaceholders("url=%s,err_code=%d", {url, status}));
	if(item.secondary_url.empty() || url == item.secondary_url)
		return onFileFailed(item, status);
	ccinfo("rollback to secondary_url=>%s", item.secondary_url);
	download_one_item(queue[currentIndex], item.secondary_url);
}

void DownloadService::onFileDownloaded(Item &item)
{
	item.state = DownloadState::STATE_DOWNLOADED;
	done += item.file_size;
	const size_t finishedIndex = currentIndex++;
	const bool last = currentIndex == queue.size();
	callIfSet(listener.onProgress, done, total);
	callIfSet(listener.onFileDone, finishedIndex);
	if(last)
		callIfSet(listener.onDone);
}

void DownloadService::onFileFailed(Item &item, int status)
{
	currentIndex = queue.size();
	item.state = DownloadState::STATE_DOWNLOAD_FAIL;
	callIfSet(listener.onFailed, item.url, status);
}
