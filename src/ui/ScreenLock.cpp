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
	if(const auto layer = lock.lock())
		layer->remove();
	lock.reset();
}

Node &ScreenLock::showLoadingEffect(double maxSeconds)
{
	constexpr const char *EFFECT = "armature/50";
	constexpr int OPACITY = 150;
	Node &layer = lockScreen();
	const Size window = the<Theatre>().visibleSize();
	layer.addNew<Fill>(window, INK, OPACITY);
	the<Armatures>().load(EFFECT);
	auto &effect = layer.addNew<Armature>(EFFECT);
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
