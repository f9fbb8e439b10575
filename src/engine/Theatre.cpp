#include "engine/Theatre.h"
#include "engine/Frames.h"
#include "engine/Input.h"
#include "engine/NodeActivity.h"
#include "engine/Painter.h"
#include "engine/Textures.h"
#include "engine/Timers.h"
#include <utility>

Stage::Stage()
{
	setSize(the<Theatre>().visibleSize());
}

Theatre::Theatre() = default;

Theatre::~Theatre()
{
	running.reset();
	fade.oldStage.reset();
}

Size visibleSizeFor(Size windowSize)
{
	const float height = std::clamp(windowSize.height, 640.f, 768.f);
	return {windowSize.height > 0 ? windowSize.width * height / windowSize.height : 0, height};
}

void Theatre::setWindowSize(Size pixels)
{
	windowPixels = pixels;
	visibleArea = visibleSizeFor(pixels);
}

void Theatre::showStage(std::shared_ptr<Stage> newStage)
{
	endCurrentStage();
	running = newStage;
	if(newStage) {
		newStage->enterStage();
		newStage->notifyStageReady();
	}
}

void Theatre::fadeTo(std::shared_ptr<Stage> newStage, double seconds)
{
	const bool canFade = running && newStage && seconds > 0;
	if(!canFade)
		return showStage(std::move(newStage));

	const auto oldStage = running;
	endCurrentStage();
	the<TouchDispatcher>().ignoresNewTouches = true;
	fade = {oldStage, seconds, 0};
	running = std::move(newStage);
	running->enterStage();
}

// Ends the running stage, and during a fade also the old one. They are only destroyed at the end of the tick, since one
// of their callbacks may be the caller.
void Theatre::endCurrentStage()
{
	the<TouchDispatcher>().cancelAllTouches();
	the<TouchDispatcher>().ignoresNewTouches = false;
	if(fade.isRunning())
		destroyAfterTick(std::move(fade.oldStage));
	fade = {};

	while(running) { // a callback may show yet another stage
		const auto oldStage = running;
		oldStage->exitStage();
		if(running == oldStage)
			oldStage->stopAndNotifyRemoved();
		if(running == oldStage)
			running = nullptr;
		destroyAfterTick(oldStage);
	}
}

void Theatre::advanceFade(double dt)
{
	constexpr double ROUNDING_ERROR = 1e-6; // seconds
	if(!fade.isRunning())
		return;
	fade.passedSeconds += dt;
	if(fade.passedSeconds < fade.seconds - ROUNDING_ERROR)
		return;

	destroyAfterTick(std::move(fade.oldStage));
	fade = {};
	the<TouchDispatcher>().ignoresNewTouches = false;
	running->notifyStageReady();
	callInNextTick([] { the<Frames>().freeUnusedSinglePictures(); }); // frees the memory of the old stage's pictures
}

void Theatre::draw(Painter &painter)
{
	const double fadeProgress = fade.isRunning() ? fade.passedSeconds / fade.seconds : 1;
	const bool showsOldStage = fadeProgress < 0.5;
	Stage *visibleStage = showsOldStage ? fade.oldStage.get() : running.get();
	const bool isNewStage = visibleStage != lastDrawnStage;
	lastDrawnStage = visibleStage;

	the<Textures>().beginFrame(false);
	// Draw the new stage invisibly, which requests all its pictures. In a fade they are loaded before the stage becomes
	// visible. Without a fade they are at least decoded in parallel.
	if(running && (isNewStage || showsOldStage)) {
		Painter invisiblePainter;
		invisiblePainter.beginFrame(visibleArea, painter.pixelsPerUnit());
		running->drawOn(invisiblePainter);
	}
	if(isNewStage)
		the<Textures>().beginFrame(true); // waits for missing pictures

	if(visibleStage)
		visibleStage->drawOn(painter);
	if(fade.isRunning()) {
		const double darkness = 1 - std::abs(2 * fadeProgress - 1);
		painter.drawRectangle({0, 0, visibleArea.width, visibleArea.height}, {},
							  {.color = INK, .opacity = int(255 * darkness)});
	}
}

double Theatre::timeScale() const
{
	const auto factor = slowMotion.lock();
	return factor ? *factor : 1;
}

std::shared_ptr<void> Theatre::scaleTime(double factor)
{
	const auto newFactor = std::make_shared<double>(factor);
	slowMotion = newFactor;
	return newFactor;
}

void Theatre::tick(double dt)
{
	dt *= timeScale();
	elapsedSeconds += dt;
	tickNumber++;

	the<Input>().handleQueuedEvents();
	runQueuedCalls();
	runFrameCallbacks(dt);
	the<Timers>().tick(dt);
	runActions(dt);
	runUpdates(dt);
	advanceFade(dt);

	do { // destroying a node may release others, which have to leave the lists, too
		removeIdleNodesFromTickLists();
		const auto destroyedObjects = std::exchange(removedObjects, {});
	} while(!removedObjects.empty());
}

void Theatre::runQueuedCalls()
{
	const auto calls = std::move(nextTickCalls);
	nextTickCalls.clear();
	for(auto &call : calls)
		callSafely(call);

	std::erase_if(pollers, [](auto &poller) { return poller.owner.expired(); });
	for(size_t i = 0; i < pollers.size(); i++) { // the list may grow, since a callback may add others
		const auto callback = pollers[i].callback;
		const auto owner = pollers[i].owner.lock();
		if(owner)
			callSafely(callback);
	}
}

void Theatre::addToTickLists(Node &node)
{
	const auto addIfNeeded = [&](bool isNeeded, bool &isListed, std::vector<Node *> &list) {
		if(!isNeeded || isListed)
			return;
		list.push_back(&node);
		isListed = true;
	};
	auto &activity = *node.activity;
	addIfNeeded(activity.frameCallback != nullptr, activity.listedForFrames, nodesWithFrameCallback);
	addIfNeeded(!activity.actions.empty(), activity.listedForActions, nodesWithActions);
	addIfNeeded(activity.wantsUpdates, activity.listedForUpdates, nodesWithUpdate);
}

void Theatre::runFrameCallbacks(double dt)
{
	std::stable_sort(nodesWithFrameCallback.begin(), nodesWithFrameCallback.end(),
					 [](Node *a, Node *b) { return a->activity->priority < b->activity->priority; });

	const size_t oldCount = nodesWithFrameCallback.size(); // nodes that callbacks add have to wait for the next tick
	for(size_t i = 0; i < oldCount; i++) {
		Node &node = *nodesWithFrameCallback[i];
		const auto callback = node.activity->frameCallback; // may be replaced while it runs
		if(node.onStage && callback)
			callSafely([&] { (*callback)(dt); });
	}
}

void Theatre::runActions(double dt)
{
	for(size_t i = 0; i < nodesWithActions.size(); i++) { // the list may grow
		Node &node = *nodesWithActions[i];
		if(node.onStage)
			node.activity->stepActions(node, dt, tickNumber);
	}
}

void Theatre::runUpdates(double dt)
{
	const size_t oldCount = nodesWithUpdate.size();
	for(size_t i = 0; i < oldCount; i++) {
		Node &node = *nodesWithUpdate[i];
		if(node.onStage && node.activity->wantsUpdates)
			callSafely([&] { node.update(dt); });
	}
}

void Theatre::removeIdleNodesFromTickLists()
{
	using Activity = Node::NodeActivity;
	const auto removeIdleNodes = [](std::vector<Node *> &list, auto isNeeded, bool Activity::*isListed) {
		std::erase_if(list, [&](Node *node) {
			Activity &activity = *node->activity;
			activity.*isListed = node->onStage && isNeeded(activity);
			return !(activity.*isListed);
		});
	};

	const auto hasFrameCallback = [](const Activity &activity) { return activity.frameCallback != nullptr; };
	removeIdleNodes(nodesWithFrameCallback, hasFrameCallback, &Activity::listedForFrames);

	// Usually stepActions erases stopped actions, but it isn't called for removed nodes.
	for(Node *node : nodesWithActions)
		std::erase_if(node->activity->actions, [](auto &entry) { return entry.stopped; });
	const auto hasActions = [](const Activity &activity) { return !activity.actions.empty(); };
	removeIdleNodes(nodesWithActions, hasActions, &Activity::listedForActions);

	const auto hasUpdate = [](const Activity &activity) { return activity.wantsUpdates; };
	removeIdleNodes(nodesWithUpdate, hasUpdate, &Activity::listedForUpdates);
}
