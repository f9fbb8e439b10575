/*
 * Downloads a list of files behind a dark cover and calls back when all are in place. create puts
 * the layer into the game scene and start hands the list to the UpdateController, whose news
 * drives the rest: a progress bar, a question after a network error, or the end. Except for
 * completion, the layer closes without calling back. It uses the controller's single listener, so
 * only one such layer can work at a time.
 */
#include "app/update/UpdateIncFileLayer.h"
#include "app/GameMgr.h"
#include "app/update/UpdateController.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Frames.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "scene/SceneEvents.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/ProcessBar.h"

void UpdateIncFileLayer::create(std::vector<UpdateEntry> updateList, std::function<void()> updateCompleteCallback)
{
	const auto layer = std::make_shared<UpdateIncFileLayer>(std::move(updateList), std::move(updateCompleteCallback));
	auto &scene = *the<GameMgr>().getGameScene();
	for(Node *child : scene.children()) { // an earlier layer may still be open if the server has moved the player
		auto *earlierLayer = dynamic_cast<UpdateIncFileLayer *>(child);
		if(earlierLayer)
			earlierLayer->close();
	}
	scene.add(layer, LayerOrder::eULDialog);
	cclog("loading layer init");
	// Start only after the earlier layers are closed: close removes the controller's listener,
	// which would otherwise be the one that start sets here.
	layer->start();
}

UpdateIncFileLayer::UpdateIncFileLayer(std::vector<UpdateEntry> updateList,
									   std::function<void()> updateCompleteCallback)
	: updateList(std::move(updateList)), updateCompleteCallback(std::move(updateCompleteCallback))
{
	const Size window = the<Theatre>().visibleSize();
	addNew<Fill>(window, Rgb{0, 0, 0}, 150);
	blockTouchesBehind(*this);
	the<Frames>().addSheet("ui/jiazai");
	updateTips = &addNew<Label>("", TextStyle{.size = 22, .outline = 2});
	updateTips->setColor(colorOnDarkBackground(Color::WHITE));
	updateTips->setAnchor({0.5f, 0.5f});
	updateTips->setPosition(window.width / 2, window.height / 2);
	everyFrame([this](double) {
		if(!isDownloading && !isAlertActive()) // the alert was closed without an answer
			close();
	});
	// The files were meant for the scene that the player is leaving, so the layer closes without
	// calling back.
	sceneChange = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) { close(); });
}

void UpdateIncFileLayer::start()
{
	updateTips->setText(text("update.start_check_update"));
	auto &controller = the<UpdateController>();
	// The controller may outlive this layer, so the listener is tied to the layer's lifetime.
	controller.setListener(whileAlive(*this, [this](const UpdateNews &news) { onUpdateEvent(news); }));
	controller.check_incremental_assets(updateList);
}

void UpdateIncFileLayer::onUpdateEvent(const UpdateNews &news)
{
	switch(news.event) {
	case UpdateEvent::EVENT_STARTDOWN:
		isDownloading = true;
		progressBarOverall = std::make_shared<ProcessBar>();
		progressBarOverall->setPosition(updateTips->position() - Vec2{0, 50});
		add(progressBarOverall);
		updateTips->setText(text("update.start_download"));
		return;
	case UpdateEvent::EVENT_PROGRESS_OVERALL: return showProgress(news);
	case UpdateEvent::EVENT_NETWORK_ERR: return askToRetry();
	case UpdateEvent::EVENT_COMPLETE:
		// Close before calling back: the callback may open another layer, and closing afterwards
		// would remove that layer's listener.
		close();
		updateCompleteCallback();
		return;
	// A declined download ends here, for example, and the completion callback is not called.
	default: close();
	}
}

void UpdateIncFileLayer::showProgress(const UpdateNews &news)
{
	if(progressBarOverall)
		progressBarOverall->setPercentage(news.downloadedPercent());
	// The percentage is cut, not rounded, so 99.9 is shown as 99 and 100 appears only at the end.
	updateTips->setText(
		text("update.incremental_overall_progress", int(news.downloadedPercent()), news.progressText()));
}

void UpdateIncFileLayer::askToRetry()
{
	// From here on the check in each frame closes the layer if the alert disappears without an
	// answer.
	isDownloading = false;
	the<ScreenLock>().unlockScreen();
	const auto retry = whileAlive(*this, [this] {
		// The next EVENT_STARTDOWN adds a new bar, so the old one has to go first. start then
		// submits the whole list again.
		if(progressBarOverall)
			progressBarOverall->remove();
		progressBarOverall = nullptr;
		start();
	});
	showAlert(AlertOKCancel{.content = text("update.download_fail"),
							.inFights = true,
							.okCallback = retry,
							.cancelCallback = whileAlive(*this, [this] { close(); })},
			  LayerOrder::eDownloadAlert);
}

void UpdateIncFileLayer::close()
{
	the<ScreenLock>().unlockScreen();
	the<UpdateController>().removeListener();
	remove();
	the<UpdateController>().resume_silent_update();
}
