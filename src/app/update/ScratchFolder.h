#pragma once
#include "app/AssetManifest.h"
#include <vector>

// Names of the scratch folders, in the writable folder.
inline constexpr const char *SCRATCH_HOT_UPDATE = "tmp";
inline constexpr const char *SCRATCH_ON_DEMAND = "tmp_incremental";
inline constexpr const char *SCRATCH_SILENT = "tmp_silent";

// Keeps the finished files of a download. They survive errors and crashes, so the next download of the same revision
// continues from there.
//
// Contents: `version` is the revision, `downloaded.log` lists the finished files, and `pkg/` holds them. During an
// installation, `assets` is the new manifest.
class ScratchFolder {
public:
	explicit ScratchFolder(const std::string &name);

	// Prepares the folder for the revision of this manifest. Keeps earlier downloads that still match the manifest.
	void prepareFor(const AssetManifest &manifest);
	const std::vector<std::string> &downloadedFiles() const { return finishedFiles; }
	void markDownloaded(const std::string &file);
	std::string downloadPath(const std::string &file) const { return path + "/pkg/" + file; }

	// Moves the finished files to the downloaded tree. Returns false if some of them can't be moved; these stay here.
	bool moveFilesToDownloadedTree();
	// Moves the finished files and the manifest, so that they become the active resources at the next start. Moves
	// either all files or, if that fails, none.
	bool installUpdate(const std::string &manifestText);
	void removeFolder();

	// Completes an interrupted installation. Must run before anything reads the downloaded tree.
	static void completeInterruptedInstallation();

private:
	bool createTargetFolders() const;
	bool hasAllDownloadedFiles() const;
	bool moveFilesAndRemoveFolder();
	void readDownloadLog();
	bool writeDownloadLog() const;

	std::string path;
	std::vector<std::string> finishedFiles;
};

// Moves one file to the downloaded tree and replaces older resources that are in its way.
bool moveToDownloadedTree(const std::string &from, const std::string &file);
