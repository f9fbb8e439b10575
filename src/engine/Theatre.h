#pragma once
#include "engine/Runtime.h"
#include "engine/Stage.h"
#include <functional>

// What is designed for a frame in pixels: from 640 to 768 high, and the width follows, so nothing is stretched.
Size designSize(Size frame);

// Shows one stage and makes time pass: `tick` is the engine, with or without a window.
class Theatre {
public:
	Theatre();
	~Theatre();

	void show(std::shared_ptr<Stage> next); // at once
	void fadeTo(std::shared_ptr<Stage> next, double seconds); // running from the call on; touches rest meanwhile
	Stage *stage() const { return running.get(); }

	// One frame: input, finished loads and network, the callbacks a frame, interval timers, actions, animations. What
	// was removed is freed at its end.
	void tick(double dt);
	void draw(Painter &painter); // a fade goes through dark ink
	void drawWhole() { drawn = nullptr; } // next, with all its pictures: something now covers it, or no longer does

	bool showFrameRate = false;

	uint64_t ticks() const { return tickNumber; }
	double time() const { return engineTime; } // seconds of engine time since the start of the run
	double timeScale() const;
	// Slow motion, as long as the answer is held. The latest one counts.
	[[nodiscard]] std::shared_ptr<void> scaleTime(double by);

	void setFrameSize(Size pixels); // of the window; fixed for the run
	Size frameSize() const { return frame; }
	Size visibleSize() const { return visible; } // in design units
	// As the device's own views count.
	Vec2 fromTopLeft(Vec2 world) const { return {world.x, visible.height - world.y}; }

	void bury(std::shared_ptr<void> removed) { graves.push_back(std::move(removed)); }
	// Runs on the next tick, among the finished loads.
	void soon(std::function<void()> call) { inbox.push_back(std::move(call)); }
	// Is asked each tick for finished loads and network events, as long as the owner lives.
	void poll(std::weak_ptr<void> owner, std::function<void()> ask)
	{
		pollers.push_back({std::move(owner), std::move(ask)});
	}

private:
	friend class Node;
	struct Poller {
		std::weak_ptr<void> owner;
		std::function<void()> ask;
	};
	struct Fade {
		std::shared_ptr<Stage> old;
		double seconds = 0, passed = 0;
	};

	void deliver();
	void enlist(Node &node);
	void runFrameCalls(double dt);
	void runActions(double dt);
	void runAnimations(double dt);
	void dropIdle();
	void moveFade(double dt);
	void endShow();

	std::shared_ptr<Stage> running;
	const Stage *drawn = nullptr; // the one that was seen last
	Fade fade;
	std::vector<std::shared_ptr<void>> graves;
	std::vector<std::function<void()>> inbox;
	std::vector<Poller> pollers;
	// Nodes on the running stage that want to be called each tick. No node dies within a tick, so these stay valid.
	std::vector<Node *> framed, acting, animated;
	Size frame{960, 640}, visible{960, 640};
	double engineTime = 0;
	std::weak_ptr<const double> scale;
	uint64_t tickNumber = 0;
};
