#pragma once
#include "app/update/DownloadService.h"
#include "app/update/ScratchFolder.h"
#include "app/update/UpdateEntry.h"
#include "app/update/UpdateState.h"

// Fetches files into a scratch folder and goes on where an earlier run was cut off.
class StateDownload : public UpdateState {
protected:
	// `files` are some of those that the manifest lists.
	StateDownload(const char *scratchName, AssetManifest manifest, std::vector<UpdateEntry> files)
		: scratch(scratchName), manifest(std::move(manifest)), files(std::move(files))
	{
	}

	void download();
	virtual void prepare() {} // when something is left to be fetched
	virtual void start(); // the transfers
	virtual void finish() = 0;
	virtual void cancel() = 0; // the player will not load so much without Wi-Fi
	virtual const char *question() const = 0; // text key

	ScratchFolder scratch;
	const AssetManifest manifest;
	std::vector<UpdateEntry> files; // what is still to be fetched
	DownloadService downloadService;

private:
	void resume();
	void fillQueue();
	void askForMobileData();
};

DownloadService::Item downloadItem(const UpdateEntry &entry, const std::string &localPath);
std::string sizeText(uint64_t bytes); // "10240KB", "11MB"
