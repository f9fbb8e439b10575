#pragma once
#include "app/AssetManifest.h"

// Apart from files, the only state that survives a restart of the game within the same process. Available as
// the<BootRecord>().
struct BootRecord {
	enum Region { PACKAGED = 0, DOWNLOADED = 1 };

	bool booted = false;
	Region bootRegion = PACKAGED; // only for the log; never changes back to PACKAGED
	AssetManifest filesinfo; // the valid manifest: the downloaded one if it is newer, otherwise the packaged one
};

// Finds out which resources are installed, and starts the game. Call this in a new Runtime, after setting its package
// folder and its writable folder.
void bootGame(BootRecord &record);
