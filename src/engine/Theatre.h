#pragma once
#include "engine/Runtime.h"
#include "engine/Stage.h"
#include <functional>

// Returns the size of the visible area in design units, for a window with this size in pixels. The height is at least
// 640 and at most 768 units. The width follows from the window's aspect ratio, so nothing is stretched.
Size visibleSizeFor(Size windowSize);

// The core of the engine: shows a stage and advances everything in `tick`, with or without a window. The stage on the
// screen is called the running stage.
class Theatre {
public:
	Theatre();
	~Theatre();

	void showStage(std::shared_ptr<Stage> newStage); // at once, without a fade
	// The new stage runs from now on, but ignores touches until the fade has ended.
	void fadeTo(std::shared_ptr<Stage> newStage, double seconds);
	Stage *stage() const { return running.get(); }

	// Runs one frame, in this order: input, finished loads and network, frame callbacks, interval timers, actions,
	// Node::update. Removed nodes are destroyed at the end.
	void tick(double dt);
	void draw(Painter &painter); // a fade first darkens the old stage, then brightens the new one
	// Delays the next frame until all its pictures are loaded. For sudden changes of the whole screen, for example when
	// a loading screen opens or closes.
	void waitForPicturesInNextFrame() { lastDrawnStage = nullptr; }

	bool showFrameRate = false;

	uint64_t tickCount() const { return tickNumber; }
	double engineTime() const { return elapsedSeconds; } // seconds of engine time since the start of the run
	double timeScale() const;
	// Slow motion: scales time as long as the caller keeps the returned handle. A new call replaces the previous one.
	[[nodiscard]] std::shared_ptr<void> scaleTime(double factor);

	void setWindowSize(Size pixels); // call this only at the start of a run
	Size windowSize() const { return windowPixels; }
	Size visibleSize() const { return visibleArea; } // in design units
	// Converts a position for the phone's native views, which count from the upper left corner with y pointing down.
	Vec2 toTopLeftOrigin(Vec2 worldPoint) const { return {worldPoint.x, visibleArea.height - worldPoint.y}; }

	void destroyAfterTick(std::shared_ptr<void> removed) { removedObjects.push_back(std::move(removed)); }
	// Calls a function in the next tick, before the frame callbacks.
	void callInNextTick(std::function<void()> callback) { nextTickCalls.push_back(std::move(callback)); }
	// Registers a function that checks for finished loads or network events in every tick, as long as the owner lives.
	void callEveryTick(std::weak_ptr<void> owner, std::function<void()> callback)
	{
		pollers.push_back({std::move(owner), std::move(callback)});
	}

private:
	friend class Node;
	struct Poller {
		std::weak_ptr<void> owner;
		std::function<void()> callback;
	};
	struct Fade {
		std::shared_ptr<Stage> oldStage; // null if there is no fade
		double seconds = 0, passedSeconds = 0;
		bool isRunning() const { return oldStage != nullptr; }
	};

	void runQueuedCalls();
	void addToTickLists(Node &node);
	void runFrameCallbacks(double dt);
	void runActions(double dt);
	void runUpdates(double dt);
	void removeIdleNodesFromTickLists();
	void advanceFade(double dt);
	void endCurrentStage();

	std::shared_ptr<Stage> running;
	const Stage *lastDrawnStage = nullptr; // null: the next frame waits for its pictures, like that of a new stage
	Fade fade;
	std::vector<std::shared_ptr<void>> removedObjects;
	std::vector<std::function<void()>> nextTickCalls;
	std::vector<Poller> pollers;
	// Nodes on the running stage that need a call in every tick. The pointers stay valid, since nodes are only
	// destroyed at the end of a tick, after these lists have been cleaned.
	std::vector<Node *> nodesWithFrameCallback, nodesWithActions, nodesWithUpdate;
	Size windowPixels{960, 640}, visibleArea{960, 640};
	double elapsedSeconds = 0;
	std::weak_ptr<const double> slowMotion; // the factor for time; expired if time runs at normal speed
	uint64_t tickNumber = 0;
};
