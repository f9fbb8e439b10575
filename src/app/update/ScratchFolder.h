#pragma once
#include "app/AssetManifest.h"
#include <vector>

// In the writable folder.
inline constexpr const char *SCRATCH_HOT_UPDATE = "tmp";
inline constexpr const char *SCRATCH_ON_DEMAND = "tmp_incremental";
inline constexpr const char *SCRATCH_SILENT = "tmp_silent";

// Where a download run keeps what has arrived. It outlives a failure and a kill: the next run for the same revision
// goes on from there.
//
// `version` is the revision, `downloaded.log` names the finished files, `pkg/` holds them. While the resources are
// being installed, `assets` is their manifest.
class ScratchFolder {
public:
	explicit ScratchFolder(const std::string &name);

	// For the files of one revision. Keeps what was finished for it before and is still as the manifest says.
	void open(const AssetManifest &manifest);
	const std::vector<std::string> &downloaded() const { return done; }
	void markDownloaded(const std::string &file);
	std::string pathOf(const std::string &file) const { return path + "/pkg/" + file; }

	// Moves the finished files to the downloaded tree. False when one could not be moved; it stays, as all of this
	// does.
	bool moveFiles();
	// The same, and makes them the active resources with the next start: all of them or, as long as one can't go to its
	// place, none.
	bool install(const std::string &manifest);
	void remove();

	// Brings an installation to its end that was cut off, before anybody reads the downloaded tree.
	static void finishInstallation();

private:
	bool canMove() const;
	bool lostNothing() const;
	bool finish();
	void readLog();
	bool writeLog() const;

	std::string path;
	std::vector<std::string> done;
};

// Moves one file over what older resources have in its place.
bool moveToDownloadedTree(const std::string &from, const std::string &file);
