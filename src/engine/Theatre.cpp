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
	fade.old.reset();
}

Size visibleSizeFor(Size windowSize)
{
	const float height = std::clamp(windowSize.height, 640.f, 768.f);
	return {windowSize.height > 0 ? windowSize.width * height / windowSize.height : 0, height};
}

void Theatre::setWindowSize(Size pixels)
{
	frame = pixels;
	visible = visibleSizeFor(pixels);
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
	if(!running || !newStage || seconds <= 0)
		return showStage(std::move(newStage));
	const auto old = running;
	endCurrentStage();
	the<TouchDispatcher>().ignoresNewTouches = true;
	fade = {old, seconds, 0};
	running = std::move(newStage);
	running->enterStage();
}

// Ends the running stage, and during a fade also the old one. They are only destroyed at the end of the tick, since one
// of their callbacks may be the caller.
void Theatre::endCurrentStage()
{
	the<TouchDispatcher>().cancelAllTouches();
	the<TouchDispatcher>().ignoresNewTouches = false;
	if(fade.old)
		destroyAfterTick(std::move(fade.old));
	fade = {};
	while(const auto old = running) { // a callback may show yet another stage
		old->exitStage();
		if(running == old)
			old->stopAndNotifyRemoved();
		if(running == old)
			running = nullptr;
		destroyAfterTick(old);
	}
}

void Theatre::advanceFade(double dt)
{
	if(!fade.old)
		return;
	fade.passed += dt;
	if(fade.passed < fade.seconds - 1e-6)
		return;
	destroyAfterTick(std::move(fade.old));
	fade = {};
	the<TouchDispatcher>().ignoresNewTouches = false;
	running->notifyStageReady();
	callInNextTick([] { the<Frames>().freeUnusedSinglePictures(); }); // frees the memory of the old stage's pictures
}

void Theatre::draw(Painter &painter)
{
	const double share = fade.old ? fade.passed / fade.seconds : 1;
	Stage *seen = share < 0.5 ? fade.old.get() : running.get();
	const bool comes = seen != std::exchange(lastDrawnStage, seen);
	the<Textures>().beginFrame(false);
	// Draw the new stage invisibly, which requests all its pictures. In a fade they are loaded before the stage becomes
	// visible. Without a fade they are at least decoded in parallel.
	if(running && (comes || share < 0.5)) {
		Painter unseen;
		unseen.beginFrame(visible, painter.pixelsPerUnit());
		running->drawOn(unseen);
	}
	if(comes)
		the<Textures>().beginFrame(true); // waits for missing pictures
	if(seen)
		seen->drawOn(painter);
	if(fade.old)
		painter.drawRectangle({0, 0, visible.width, visible.height}, {},
							  {.color = INK, .opacity = int(255 * (1 - std::abs(2 * share - 1)))});
}

double Theatre::timeScale() const
{
	const auto held = scale.lock();
	return held ? *held : 1;
}

std::shared_ptr<void> Theatre::scaleTime(double factor)
{
	const auto held = std::make_shared<double>(factor);
	scale = held;
	return held;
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
	runAnimations(dt);
	advanceFade(dt);
	do { // destroying a node may release others, which have to leave the lists, too
		removeIdleNodesFromTickLists();
		const auto freed = std::exchange(removedObjects, {});
	} while(!removedObjects.empty());
}

void Theatre::runQueuedCalls()
{
	const auto calls = std::move(nextTickCalls);
	nextTickCalls.clear();
	for(auto &call : calls)
		callSafely(call);
	std::erase_if(pollers, [](auto &poller) { return poller.owner.expired(); });
	for(size_t i = 0; i < pollers.size(); i++) {
		const auto ask = pollers[i].ask;
		if(const auto owner = pollers[i].owner.lock())
			callSafely(ask);
	}
}

void Theatre::addToTickLists(Node &node)
{
	auto &its = *node.active;
	const auto list = [&](bool wants, bool &listed, std::vector<Node *> &where) {
		if(wants && !listed)
			where.push_back(&node);
		listed = listed || wants;
	};
	list(its.frameCall != nullptr, its.listedForFrames, nodesWithFrameCallback);
	list(!its.actions.empty(), its.listedForActions, nodesWithActions);
	list(its.animates, its.listedForAnimation, nodesWithUpdate);
}

void Theatre::runFrameCallbacks(double dt)
{
	std::stable_sort(nodesWithFrameCallback.begin(), nodesWithFrameCallback.end(),
					 [](Node *a, Node *b) { return a->active->priority < b->active->priority; });
	const size_t now = nodesWithFrameCallback.size();
	for(size_t i = 0; i < now; i++) {
		Node &node = *nodesWithFrameCallback[i];
		const auto call = node.active->frameCall; // may be replaced while it runs
		if(node.onStage && call)
			callSafely([&] { (*call)(dt); });
	}
}

void Theatre::runActions(double dt)
{
	for(size_t i = 0; i < nodesWithActions.size(); i++)
		if(nodesWithActions[i]->onStage)
			nodesWithActions[i]->active->stepActions(*nodesWithActions[i], dt, tickNumber);
}

void Theatre::runAnimations(double dt)
{
	const size_t now = nodesWithUpdate.size();
	for(size_t i = 0; i < now; i++)
		if(nodesWithUpdate[i]->onStage && nodesWithUpdate[i]->active->animates)
			callSafely([&] { nodesWithUpdate[i]->update(dt); });
}

void Theatre::removeIdleNodesFromTickLists()
{
	const auto drop = [](std::vector<Node *> &list, auto wants, bool Node::NodeActivity::*listed) {
		std::erase_if(list, [&](Node *node) {
			node->active.get()->*listed = node->onStage && wants(*node->active);
			return !(node->active.get()->*listed);
		});
	};
	drop(
		nodesWithFrameCallback, [](auto &its) { return its.frameCall != nullptr; },
		&Node::NodeActivity::listedForFrames);
	// Usually stepActions erases stopped actions, but it isn't called for removed nodes.
	for(Node *node : nodesWithActions)
		std::erase_if(node->active->actions, [](auto &entry) { return entry.stopped; });
	drop(
		nodesWithActions, [](auto &its) { return !its.actions.empty(); }, &Node::NodeActivity::listedForActions);
	drop(
		nodesWithUpdate, [](auto &its) { return its.animates; }, &Node::NodeActivity::listedForAnimation);
}
