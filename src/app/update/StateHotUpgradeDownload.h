#pragma once
#include "app/update/StateDownload.h"

// Fetches the files of a newer revision and installs them, all or none.
class StateHotUpgradeDownload : public StateDownload {
public:
	StateHotUpgradeDownload(AssetManifest newer, std::vector<UpdateEntry> files)
		: StateDownload(SCRATCH_HOT_UPDATE, std::move(newer), std::move(files))
	{
	}
	void run() override;

private:
	void installDownloadedFiles() override;
	void cancel() override;
	const char *mobileDataQuestionKey() const override { return "update.confirm_download"; }
};
