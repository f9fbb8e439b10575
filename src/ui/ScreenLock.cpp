#include "ui/ScreenLock.h"
#include "app/GameMgr.h"
#include "core/Enums.h"
#include "core/Scheduler.h"
#include "engine/Action.h"
#include "engine/Armature.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "scene/PreloadUI.h"
#include "ui/UnwantedTaps.h"

Node &ScreenLock::lockScreen(std::shared_ptr<Node> layer)
{
	unlockScreen();
	if(!layer)
		layer = std::make_shared<Node>();
	blockTouchesBehind(*layer);
	lock = layer;
	the<Theatre>().stage()->add(layer, LayerOrder::eULLockLayer);
	return *layer;
}

void ScreenLock::unlockScreen()
{
	const auto layer = lock.lock();
	lock.reset();
	// A stage that fades out keeps its lock, since it would brighten once more without the dark cover.
	if(layer && layer->isOnStage())
		layer->remove();
}

Node &ScreenLock::showLoadingEffect(double maxSeconds)
{
	constexpr const char *EFFECT = "armature/50";
	constexpr int OPACITY = 150;
	// Most replies arrive within this time. The screen would flicker if each request darkened it for a moment.
	constexpr double SECONDS_UNTIL_DARK = 0.3;
	constexpr double FADE_SECONDS = 0.2;
	Node &layer = lockScreen();
	Node &cover = layer.addNew<Node>();
	cover.passOpacityToChildren(true);
	cover.setOpacity(0);
	cover.run(sequence(wait(SECONDS_UNTIL_DARK), fadeIn(FADE_SECONDS)));

	const Size window = the<Theatre>().visibleSize();
	cover.addNew<Fill>(window, INK, OPACITY);
	the<Armatures>().load(EFFECT);
	auto &effect = cover.addNew<Armature>(EFFECT);
	effect.setPosition(window.width / 2, window.height / 2);
	effect.play(0);

	const auto unlock = [this, weakLayer = layer.weak_from_this()] {
		const bool isCurrentLock = weakLayer.lock() == lock.lock();
		if(isCurrentLock)
			unlockScreen();
	};
	layer.run(sequence(wait(maxSeconds), call(unlock)));
	return layer;
}

PreloadUI &ScreenLock::showPreloadUI(std::function<void()> onCovered)
{
	constexpr double SECONDS_UNTIL_VISIBLE = 0.1;
	if(!preload) {
		preload = std::make_shared<PreloadUI>();
		blockTouchesBehind(*preload);
		const auto scene = the<GameMgr>().getGameScene();
		Node &parent = scene ? *scene : *the<Theatre>().stage();
		parent.add(preload, LayerOrder::eULLockLayer);
		the<Theatre>().waitForPicturesInNextFrame(); // loading a scene blocks the frame loop, so draw the cover now
	}
	if(onCovered)
		the<Scheduler>().delayCall(std::move(onCovered), SECONDS_UNTIL_VISIBLE);
	return *preload;
}

void ScreenLock::hidePreloadUI()
{
	const auto cover = std::move(preload);
	if(!cover)
		return;
	cover->remove();
	the<Theatre>().waitForPicturesInNextFrame();
}
