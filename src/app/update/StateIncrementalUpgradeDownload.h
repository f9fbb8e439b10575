#pragma once
#include "app/update/StateDownload.h"

// Fetches files that the active manifest lists and a small package left out, while the game runs.
class StateIncrementalUpgradeDownload : public StateDownload {
public:
	explicit StateIncrementalUpgradeDownload(std::vector<UpdateEntry> files);
	void run() override;

private:
	void prepare() override;
	void start() override;
	void finish() override;
	void cancel() override;
	const char *question() const override { return "update.confirm_download_incremental"; }
};
