#pragma once
#include "core/Enums.h"
#include "engine/Timers.h"
#include <optional>
#include <string>

// Downloads files one after another and checks them. The first failure stops the queue.
class DownloadService {
public:
	struct Item {
		// The second address is tried once after an HTTP error, but not after a wrong checksum. It may be empty.
		std::string url, secondary_url;
		uint64_t file_size = 0;
		std::string local_path;
		std::optional<uint32_t> crc;
		std::string sha256;
		DownloadState::Value state = DownloadState::STATE_INIT;
	};
	struct Listener {
		std::function<void(uint64_t done, uint64_t total)> onProgress; // bytes
		std::function<void(size_t place)> onFileDone; // `place` in the queue, from 0
		std::function<void()> onDone;
		// The status is 0 if the response was incomplete or the file has a wrong checksum.
		std::function<void(const std::string &url, int status)> onFailed;
	};

	bool add_to_queue(Item item); // returns false while a download runs
	void clear_queue() { queue.clear(); }
	uint64_t calcTotalSize() const;
	void setListener(Listener newListener) { listener = std::move(newListener); }
	bool start(); // returns false if the queue is empty or a download already runs

private:
	using ItemPtr = std::shared_ptr<Item>;
	void check_download();
	void download_one_item(const ItemPtr &item, const std::string &url);
	void onAnswer(const ItemPtr &item, const std::string &url, int status);
	void onFileDownloaded(Item &item);
	void onFileFailed(Item &item, int status);

	std::vector<ItemPtr> queue;
	Listener listener;
	Timer ticks;
	bool started = false;
	size_t currentIndex = 0; // index of the current file; queue.size() after the last file or a failure
	uint64_t downloadedBytes = 0, totalBytes = 0; // downloadedBytes: of all finished files
};
