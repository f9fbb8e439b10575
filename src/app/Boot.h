#pragma once
#include "app/AssetManifest.h"

// Apart from files, the only state that survives a restart of the game within the same process. Available as
// the<BootRecord>().
struct BootRecord {
	enum Region { PACKAGED = 0, DOWNLOADED = 1 };

	bool booted = false;
	Region bootRegion = PACKAGED; // DOWNLOADED once a downloaded tree was chosen; never changes back to PACKAGED
	AssetManifest filesinfo; // manifest of the chosen resource tree
};

// Chooses between the packaged and the downloaded resource tree, sets the search paths, seeds the random numbers and
// starts the game. The choice only decides which manifest is valid: downloaded files always replace packaged ones.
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
