#pragma once
#include "engine/Node.h"

// The one layer that may block the whole screen: while a request travels, a match is sought, a door is walked through.
class ScreenLock {
public:
	Node &lockScreen(std::shared_ptr<Node> layer = nullptr); // in place of the one before
	void unlockScreen();									  // whoever took it
	Node &showLoadingEffect(double seconds = 10);			  // locks for at most that long
	bool locked() const { return !lock.expired(); }

private:
	std::weak_ptr<Node> lock;
};

// Takes every touch that nothing in front of the node takes.
void swallowTouches(Node &node);
