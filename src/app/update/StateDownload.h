#pragma once
#include "app/update/DownloadService.h"
#include "app/update/ScratchFolder.h"
#include "app/update/UpdateEntry.h"
#include "app/update/UpdateState.h"

// Downloads files into a scratch folder. Continues an earlier download that was interrupted.
class StateDownload : public UpdateState {
protected:
	// `files` are the files to download, a part of the manifest.
	StateDownload(const char *scratchName, AssetManifest manifest, std::vector<UpdateEntry> files)
		: scratch(scratchName), manifest(std::move(manifest)), files(std::move(files))
	{
	}

	void download();
	virtual void prepare() {} // called before the download, unless all files are already there
	virtual void start();
	virtual void installDownloadedFiles() = 0;
	virtual void cancel() = 0; // called if the player doesn't want to use mobile data
	virtual const char *mobileDataQuestionKey() const = 0; // text key of the question whether to use mobile data

	ScratchFolder scratch;
	const AssetManifest manifest;
	std::vector<UpdateEntry> files; // files that are still to be downloaded
	DownloadService downloadService;

private:
	void skipDownloadedFiles();
	void fillDownloadQueue();
	void askForMobileData();
};

DownloadService::Item createDownloadItem(const UpdateEntry &entry, const std::string &localPath);
std::string formatFileSize(uint64_t bytes); // "10240KB", "11MB"
