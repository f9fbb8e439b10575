#pragma once
#include "app/AssetManifest.h"

// Apart from files, the only state that survives a restart of the game within the same process. Available as
// the<BootRecord>().
struct BootRecord {
	enum Region { PACKAGED = 0, DOWNLOADED = 1 };

	bool booted = false;
	Region bootRegion = PACKAGED; // where the resources come from; never changes back to PACKAGED
	AssetManifest filesinfo; // manifest of the active resource tree
};

// Chooses between the packaged and the downloaded resource tree, sets the search paths, seeds the random numbers and
// starts the game.
class Boot {
public:
	explicit Boot(BootRecord &record) : record(record) {}

	void run(); // call this in a new Runtime, after setting its package folder and its writable folder

private:
	void chooseResources();
	BootRecord::Region chooseRegion(const AssetManifest &packaged);
	void removeDownloadIfPackageChanged(const std::string &revision);
	void setSearchPaths();
	void removeDir(const std::string &path);

	BootRecord &record;
};
