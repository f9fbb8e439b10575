#pragma once
#include "engine/Node.h"

class PreloadUI;

// A single layer that can block the whole screen, for instance during a request, matchmaking or a scene change.
class ScreenLock {
public:
	Node &lockScreen(std::shared_ptr<Node> layer = nullptr); // replaces the current lock
	void unlockScreen(); // removes the lock, no matter which code has set it
	Node &showLoadingEffect(double maxSeconds = 10); // locks for at most that long
	bool isLocked() const { return !lock.expired(); }

	// Covers the game scene while the next one loads, independently of the lock. `onCovered` is called when the cover
	// is visible.
	PreloadUI &showPreloadUI(std::function<void()> onCovered = {});
	void hidePreloadUI();

private:
	std::weak_ptr<Node> lock;
	std::shared_ptr<PreloadUI> preload;
};
