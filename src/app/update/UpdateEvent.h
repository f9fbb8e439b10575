#pragma once
#include <algorithm>
#include <cstdint>
#include <string>

// Events that an update reports to its listener.
enum class UpdateEvent {
	EVENT_ALREADY_NEW, // no update is needed
	EVENT_NEW_RUNTIME, // a new application package is needed; `url` is its download address, if known
	EVENT_NEW_VERSION, // newer files were found and will be downloaded
	EVENT_STARTDOWN,
	EVENT_PROGRESS_OVERALL, // `done` of `total` bytes are downloaded
	EVENT_COMPLETE, // every file is in place
	EVENT_VERSION_ERR, // the version could not be checked
	EVENT_NETWORK_ERR, // a file could not be fetched or put in its place
	EVENT_USER_CANCEL // the player declined a download on demand
};
const char *updateEventName(UpdateEvent event);

struct UpdateNews {
	UpdateEvent event;
	std::string url;
	uint64_t done = 0, total = 0; // bytes

	// At most 100, even if a file is larger than the manifest says.
	double downloadedPercent() const { return total ? std::min(100.0, done * 100.0 / total) : 0; }
	std::string progressText() const; // "1KB/10KB"
};
