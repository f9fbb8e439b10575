#pragma once
#include "app/update/DownloadService.h"
#include "app/update/ScratchFolder.h"
#include "app/update/UpdateEntry.h"

// Fetches in the background what a small package left out: file by file, on Wi-Fi only, the sacred weapons first.
class SilentDownload {
public:
	void start(); // once a run
	void pause() { isPaused = true; } // a file that is on its way still arrives
	void resume() { isPaused = false; }

private:
	struct Entry : UpdateEntry {
		DownloadState::Value state = DownloadState::STATE_INIT;
	};
	void listMissing();
	void tick(double dt);
	void step(Entry &entry);
	void fetch(Entry &entry);
	void beginNextPass();

	ScratchFolder scratch{SCRATCH_SILENT};
	std::vector<Entry> updateFileList;
	size_t index = 0;
	bool isInitialized = false, isPaused = false;
	double rest = 0, longestRest = 0; // seconds until the next pass, after passes that brought nothing
	DownloadService downloadService;
	Timer ticks;
};
