#pragma once
#include "engine/Node.h"

class Label;
class Layout;
class ProcessBar;
struct UpdateNews;

// The screen between title and login. It checks for a new version, downloads it or asks the player to install a new
// package, and then loads the design tables.
class LoadingLayer : public Node {
public:
	LoadingLayer();

	void startCheckVersionUpdate();
	void checkVersionUpdate();
	void startLoadConfig();
	void progressUp(double percent);
	void retryUpgrade();
	void exitApp();
	void downloadNewApp(const std::string &url);

protected:
	void onEnterStage() override;

private:
	void resizeStage();
	void initProgressBar();
	void removeProgressBar();
	void setStatusText(const std::string &text);
	void onUpdateEvent(const UpdateNews &news);
	void askToRetry(const std::string &question);

	std::shared_ptr<Layout> layout;
	std::shared_ptr<Label> updateTips, percentage;
	std::shared_ptr<ProcessBar> progressBarOverall, progressBar;
};
