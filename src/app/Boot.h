#pragma once
#include "app/AssetManifest.h"

// The only thing of a run that a restart in the same process keeps, besides what lies on the device. Each run has it as
// the<BootRecord>().
struct BootRecord {
	bool booted = false;
	int bootRegion = 0; // 0 the packaged resources, 1 the downloaded ones; never back from 1
	AssetManifest filesinfo; // of the tree that was chosen last
};

// Chooses between the packaged and the downloaded resource tree, sets the search paths, seeds chance and starts the
// game.
class Boot {
public:
	explicit Boot(BootRecord &record) : record(record) {}

	void run(); // in a new Runtime whose package and writable folder are set

private:
	int chooseRegion(const AssetManifest &packaged);
	void enterPackaged(const std::string &revision);
	void setSearchPaths();
	void removeDir(const std::string &path);

	BootRecord &record;
};
