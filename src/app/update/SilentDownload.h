#pragma once
#include "app/update/DownloadService.h"
#include "app/update/ScratchFolder.h"
#include "app/update/UpdateEntry.h"

// Downloads the missing files of a small package in the background: one at a time, only on Wi-Fi, and the sacred
// weapons first.
class SilentDownload {
public:
	void start(); // has an effect only once per run
	void pause() { isPaused = true; } // the current file is still completed
	void resume() { isPaused = false; }

private:
	struct Entry : UpdateEntry {
		DownloadState::Value state = DownloadState::STATE_INIT;
	};
	void listMissingFiles();
	void tick(double dt);
	void continueDownload(Entry &entry);
	void startDownload(Entry &entry);
	void retryFailedFiles();

	ScratchFolder scratch{SCRATCH_SILENT};
	std::vector<Entry> updateFileList;
	size_t index = 0;
	bool isInitialized = false, isPaused = false;
	// A pass tries all missing files once. passDelay is the pause before the next one, in seconds. It grows after
	// each pass in which no download succeeded.
	double secondsToNextPass = 0, passDelay = 0;
	DownloadService downloadService;
	Timer ticks;
};
