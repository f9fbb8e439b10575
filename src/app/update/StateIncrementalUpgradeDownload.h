#pragma once
#include "app/update/StateDownload.h"

// Downloads missing files of a small package while the game runs. The active manifest lists them.
class StateIncrementalUpgradeDownload : public StateDownload {
public:
	explicit StateIncrementalUpgradeDownload(std::vector<UpdateEntry> files);
	void run() override;

private:
	void prepare() override;
	void start() override;
	void installDownloadedFiles() override;
	void cancel() override;
	const char *mobileDataQuestionKey() const override { return "update.confirm_download_incremental"; }
};
