#pragma once
#include "engine/Node.h"

class PreloadUI;

// The one layer that may block the whole screen: while a request travels, a match is sought, a door is walked through.
class ScreenLock {
public:
	Node &lockScreen(std::shared_ptr<Node> layer = nullptr); // in place of the one before
	void unlockScreen(); // whoever took it
	Node &showLoadingEffect(double seconds = 10); // locks for at most that long
	bool locked() const { return !lock.expired(); }

	// Covers the game scene while the next one is made ready, whatever is locked. `covered` is called when that shows.
	PreloadUI &showPreloadUI(std::function<void()> covered = {});
	void hidePreloadUI();

private:
	std::weak_ptr<Node> lock;
	std::shared_ptr<PreloadUI> preload;
};
