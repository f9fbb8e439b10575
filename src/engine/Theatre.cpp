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

Size designSize(Size frame)
{
	const float height = std::clamp(frame.height, 640.f, 768.f);
	return {frame.height > 0 ? frame.width * height / frame.height : 0, height};
}

void Theatre::setFrameSize(Size pixels)
{
	frame = pixels;
	visible = designSize(pixels);
}

void Theatre::show(std::shared_ptr<Stage> next)
{
	endShow();
	running = next;
	if(next) {
		next->enter();
		next->settle();
	}
}

void Theatre::fadeTo(std::shared_ptr<Stage> next, double seconds)
{
	if(!running || !next || seconds <= 0)
		return show(std::move(next));
	const auto old = running;
	endShow();
	the<TouchDispatcher>().resting = true;
	fade = {old, seconds, 0};
	running = std::move(next);
	running->enter();
}

// A callback of either stage may be running, so the stages are destroyed at the end of the tick.
void Theatre::endShow()
{
	the<TouchDispatcher>().endAll();
	the<TouchDispatcher>().resting = false;
	if(fade.old)
		bury(std::move(fade.old));
	fade = {};
	while(const auto old = running) { // a callback may show yet another stage
		old->leave();
		if(running == old)
			old->clean();
		if(running == old)
			running = nullptr;
		bury(old);
	}
}

void Theatre::moveFade(double dt)
{
	if(!fade.old)
		return;
	fade.passed += dt;
	if(fade.passed < fade.seconds - 1e-6)
		return;
	bury(std::move(fade.old));
	fade = {};
	the<TouchDispatcher>().resting = false;
	running->settle();
	soon([] { the<Frames>().dropUnusedFiles(); }); // frees the memory of the old stage's pictures
}

void Theatre::draw(Painter &painter)
{
	const double share = fade.old ? fade.passed / fade.seconds : 1;
	Stage *seen = share < 0.5 ? fade.old.get() : running.get();
	const bool comes = seen != std::exchange(drawn, seen);
	the<Textures>().beginFrame(false);
	// Draw the new stage invisibly, which requests all its pictures. In a fade they are loaded before the stage becomes
	// visible. Without a fade they are at least decoded in parallel.
	if(running && (comes || share < 0.5)) {
		Painter unseen;
		unseen.begin(visible, painter.pixelsPerUnit());
		running->drawOn(unseen);
	}
	if(comes)
		the<Textures>().beginFrame(true); // waits for missing pictures
	if(seen)
		seen->drawOn(painter);
	if(fade.old)
		painter.rectangle({0, 0, visible.width, visible.height}, {},
						  {.color = INK, .opacity = int(255 * (1 - std::abs(2 * share - 1)))});
}

double Theatre::timeScale() const
{
	const auto held = scale.lock();
	return held ? *held : 1;
}

std::shared_ptr<void> Theatre::scaleTime(double by)
{
	const auto held = std::make_shared<double>(by);
	scale = held;
	return held;
}

void Theatre::tick(double dt)
{
	dt *= timeScale();
	engineTime += dt;
	tickNumber++;
	the<Input>().deliver();
	deliver();
	runFrameCalls(dt);
	the<Timers>().tick(dt);
	runActions(dt);
	runAnimations(dt);
	moveFade(dt);
	do { // destroying a node may release others, which have to leave the lists, too
		dropIdle();
		const auto freed = std::exchange(graves, {});
	} while(!graves.empty());
}

void Theatre::deliver()
{
	const auto calls = std::move(inbox);
	inbox.clear();
	for(auto &call : calls)
		trapped(call);
	std::erase_if(pollers, [](auto &poller) { return poller.owner.expired(); });
	for(size_t i = 0; i < pollers.size(); i++) {
		const auto ask = pollers[i].ask;
		if(const auto owner = pollers[i].owner.lock())
			trapped(ask);
	}
}

void Theatre::enlist(Node &node)
{
	auto &its = *node.active;
	const auto list = [&](bool wants, bool &listed, std::vector<Node *> &where) {
		if(wants && !listed)
			where.push_back(&node);
		listed = listed || wants;
	};
	list(its.frameCall != nullptr, its.listedForFrames, framed);
	list(!its.actions.empty(), its.listedForActions, acting);
	list(its.animates, its.listedForAnimation, animated);
}

void Theatre::runFrameCalls(double dt)
{
	std::stable_sort(framed.begin(), framed.end(),
					 [](Node *a, Node *b) { return a->active->priority < b->active->priority; });
	const size_t now = framed.size();
	for(size_t i = 0; i < now; i++) {
		Node &node = *framed[i];
		const auto call = node.active->frameCall; // may be replaced while it runs
		if(node.onStage && call)
			trapped([&] { (*call)(dt); });
	}
}

void Theatre::runActions(double dt)
{
	for(size_t i = 0; i < acting.size(); i++)
		if(acting[i]->onStage)
			acting[i]->active->act(*acting[i], dt, tickNumber);
}

void Theatre::runAnimations(double dt)
{
	const size_t now = animated.size();
	for(size_t i = 0; i < now; i++)
		if(animated[i]->onStage && animated[i]->active->animates)
			trapped([&] { animated[i]->update(dt); });
}

void Theatre::dropIdle()
{
	const auto drop = [](std::vector<Node *> &list, auto wants, bool Node::Running::*listed) {
		std::erase_if(list, [&](Node *node) {
			node->active.get()->*listed = node->onStage && wants(*node->active);
			return !(node->active.get()->*listed);
		});
	};
	drop(
		framed, [](auto &its) { return its.frameCall != nullptr; }, &Node::Running::listedForFrames);
	for(Node *node : acting) // actions of removed nodes don't run, so they have to be erased here
		std::erase_if(node->active->actions, [](auto &entry) { return entry.stopped; });
	drop(
		acting, [](auto &its) { return !its.actions.empty(); }, &Node::Running::listedForActions);
	drop(
		animated, [](auto &its) { return its.animates; }, &Node::Running::listedForAnimation);
}
