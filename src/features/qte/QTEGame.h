#pragma once
#include "engine/Node.h"

// A game of a few seconds over everything else, as large as the screen. Its bar runs out at the upper edge.
class QTEGame : public Node {
public:
	QTEGame();

protected:
	void addPlace(const std::string &picture); // behind everything
	void startTimer(double seconds, std::function<void()> out);
	void stopTimer(); // it goes away, and never runs out

private:
	std::weak_ptr<Node> bar;
};
