#pragma once
#include "engine/Node.h"

// Base of games that fill the screen for a few seconds. A bar at the upper edge shows the time left.
class QTEGame : public Node {
public:
	QTEGame();

protected:
	void addBackground(const std::string &picture);
	void startTimer(double seconds, std::function<void()> onTimeUp);
	void stopTimer(); // removes the bar, so that `onTimeUp` isn't called any more

private:
	std::weak_ptr<Node> timeBar;
};
