/*
 * Leads from the title to the login: it looks for an update, then loads the design tables behind a
 * progress bar. Entering the stage starts the check after a short delay, and from then on the
 * events of the update controller drive the screen through `onUpdateEvent`. Among these events,
 * only the news that the game is up to date leads on to the tables; the others show progress,
 * offer a retry or ask for a new package. When the tables are loaded, `GameMgr` chooses the next
 * stage.
 */
#include "app/LoadingLayer.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "app/update/UpdateController.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "engine/Armature.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Theatre.h"
#include "features/chat/BlockWordController.h"
#include "ui/AlertManager.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/ProcessBar.h"

namespace {
std::shared_ptr<Label> createCaption(const std::string &text, float size = 16)
{
	auto label = std::make_shared<Label>(text, TextStyle{.size = size, .outline = 2});
	label->setColor(colorOnDarkBackground(Color::WHITE));
	return label;
}
}

LoadingLayer::LoadingLayer()
{
	// Must come first, because the position of `updateTips` is derived from this size: in a window
	// 600 high, the text is at a height of 84.
	setSize(the<Theatre>().visibleSize());
	layout = Layout::load("ui/jiazai");
	add(layout->root());
	resizeStage();

	updateTips = createCaption("", 20);
	updateTips->setPosition(size().width / 2, size().height * 0.14f); // on the dark part of the background
	updateTips->setScale(the<GameMgr>().getScaleFactor());
	updateTips->setVisible(false);
	add(updateTips);
}

void LoadingLayer::resizeStage()
{
	scaleBlocksToScreen(*layout->root());
}

void LoadingLayer::onEnterStage()
{
	constexpr double SECONDS_BEFORE_CHECK = 0.5;
	the<Scheduler>().delayCall(whileAlive(*this, [this] { startCheckVersionUpdate(); }), SECONDS_BEFORE_CHECK);
}

// ---------------------------------------------------------------- checking for a new version

void LoadingLayer::setStatusText(const std::string &text)
{
	updateTips->setVisible(true);
	updateTips->setText(text);
}

void LoadingLayer::startCheckVersionUpdate()
{
	setStatusText(text("update.start_check_update"));
	checkVersionUpdate();
}

void LoadingLayer::checkVersionUpdate()
{
	// The listener is set before the check starts, so that even an immediate answer reaches it.
	the<UpdateController>().setListener(whileAlive(*this, [this](const UpdateNews &news) { onUpdateEvent(news); }));
	the<UpdateController>().checkVersion();
}

void LoadingLayer::onUpdateEvent(const UpdateNews &news)
{
	using enum UpdateEvent;
	switch(news.event) {
	case EVENT_ALREADY_NEW:
		updateTips->setVisible(false);
		startLoadConfig();
		return;
	// The check text stays on the screen until a later event replaces it.
	case EVENT_NEW_VERSION: return cclog("detect new version");
	case EVENT_STARTDOWN:
		initProgressBar();
		setStatusText(text("update.start_download"));
		return;
	case EVENT_PROGRESS_OVERALL:
		// The bar exists only after `EVENT_STARTDOWN`. Without it, the progress still appears as
		// text, with the fraction cut off: 99.9 is shown as 99.
		if(progressBarOverall)
			progressBarOverall->setPercentage(news.downloadedPercent());
		setStatusText(text("update.overall_progress", int(news.downloadedPercent()), news.progressText()));
		return;
	case EVENT_COMPLETE: // the game restarts automatically
		if(progressBarOverall)
			progressBarOverall->setPercentage(100);
		setStatusText(text("update.download_complete"));
		return;
	case EVENT_NEW_RUNTIME: return downloadNewApp(news.url);
	case EVENT_VERSION_ERR: return askToRetry(text("update.get_version_err"));
	case EVENT_NETWORK_ERR: return askToRetry(text("update.download_fail"));
	default: return setStatusText(fillPlaceholders("未知错误: %s", {updateEventName(news.event)}));
	}
}

void LoadingLayer::initProgressBar()
{
	// Removes an earlier bar first, so that a repeated start of the download doesn't leave two on
	// the screen.
	removeProgressBar();
	const float scale = the<GameMgr>().getScaleFactor();
	progressBarOverall = std::make_shared<ProcessBar>();
	// The distance below the text grows with the scale: at 1.5 it is 60 instead of 40.
	progressBarOverall->setPosition(updateTips->position() - Vec2{0, 40} * scale);
	progressBarOverall->setScale(scale);
	add(progressBarOverall);
}

void LoadingLayer::removeProgressBar()
{
	if(progressBarOverall)
		progressBarOverall->remove();
	// The event handler tests this pointer, so it must not keep pointing to a bar that has left
	// the screen.
	progressBarOverall = nullptr;
}

void LoadingLayer::askToRetry(const std::string &question)
{
	// The player can't continue with the installed files: after a failed check or download, the
	// choice is to check again or to quit.
	showAlert(AlertOKCancel{
		.content = question, .okCallback = [this] { retryUpgrade(); }, .cancelCallback = [this] { exitApp(); }});
}

void LoadingLayer::retryUpgrade()
{
	// A failed download may have left its bar behind. The retry begins with the version check, not
	// with the download.
	removeProgressBar();
	startCheckVersionUpdate();
}

void LoadingLayer::exitApp()
{
	the<GameMgr>().quit();
}

void LoadingLayer::downloadNewApp(const std::string &url)
{
	// Without a phone or an address there is nothing to open, so the player only gets a notice,
	// and confirming it quits.
	if(!isPhone() || url.empty()) {
		showAlert(AlertOK{.content = text("update.download_new_pkg_notice"), .okCallback = [this] { exitApp(); }});
		return;
	}
	showAlert(AlertOKCancel{.content = text("update.confirm_download_new_pkg"),
							.okCallback = [url] { the<PlatformSdk>().open_url(url); },
							.cancelCallback = [this] { exitApp(); }});
}

// ---------------------------------------------------------------- loading the design tables

void LoadingLayer::startLoadConfig()
{
	constexpr int BAR_PARENT_TAG = 1000; // of a node in the layout
	constexpr float BAR_Y = 100;
	// If the layout lacks this node, the layer itself carries the bar, and the positions below
	// count from its origin.
	Node *barParent = layout->root()->findChild(BAR_PARENT_TAG);
	Node &parent = barParent ? *barParent : *this;
	progressBar = std::make_shared<ProcessBar>();
	progressBar->setPosition(0, BAR_Y);
	parent.add(progressBar);

	// The row is arranged around x = 0. With a bar 400 wide, the title is at -260 and the
	// percentage at 240.
	const float halfWidth = progressBar->size().width / 2;
	const auto tips = createCaption(text("loadingTips2"));
	tips->setPosition(0, BAR_Y - 27);
	parent.add(tips);
	auto &title = parent.addNew<Sprite>("jiazai_zongjindu.png");
	title.setPosition(-halfWidth - 60, BAR_Y);
	percentage = createCaption("0%", 18);
	percentage->setPosition(halfWidth + 40, BAR_Y);
	parent.add(percentage);

	const auto onProgress = whileAlive(*this, [this](double percent) { progressUp(percent); });
	// The second callback uses no member of this layer, so unlike `onProgress` it isn't bound to
	// the layer's life.
	the<GameCfg>().loadConfigFiles(onProgress, [] {
		the<GameMgr>().endLoadingScene();
		the<BlockWordController>().start();
	});
}

void LoadingLayer::progressUp(double percent)
{
	// Needs the bar and the caption that `startLoadConfig` creates. The figure's path is centred
	// on 0: it stands at -220 for 0%, at -110 for 25% and at 220 for 100%.
	constexpr float WALKING_DISTANCE = 440;
	progressBar->setPercentage(percent);
	auto *walker = layout->find<Armature>("walker");
	if(walker) { // the figure walks along the ridge as the bar fills
		walker->setX(WALKING_DISTANCE * (progressBar->getPercentage() / 100 - 0.5f));
		// Asking first avoids giving the same order again at each step of the progress.
		if(walker->currentMovement() != "run")
			walker->play("run");
	}
	percentage->setText(std::to_string(int(progressBar->getPercentage())) + "%");
}
