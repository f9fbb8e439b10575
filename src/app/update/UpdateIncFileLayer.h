#pragma once
#include "app/update/UpdateEntry.h"
#include "app/update/UpdateEvent.h"
#include "engine/Node.h"
#include "engine/Signal.h"

class Label;
class ProcessBar;

// Covers the game while it downloads files that the player needs next.
class UpdateIncFileLayer : public Node {
public:
	static void create(std::vector<UpdateEntry> updateList, std::function<void()> updateCompleteCallback);
	UpdateIncFileLayer(std::vector<UpdateEntry> updateList, std::function<void()> updateCompleteCallback);

private:
	void start();
	void onUpdateEvent(const UpdateNews &news);
	void showProgress(const UpdateNews &news);
	void askToRetry();
	void close();

	const std::vector<UpdateEntry> updateList;
	const std::function<void()> updateCompleteCallback;
	Label *updateTips = nullptr;
	std::shared_ptr<ProcessBar> progressBarOverall; // null unless a download runs
	bool isDownloading = false; // if false, an alert is asking the player a question
	Subscription sceneChange;
};
