#pragma once
#include <functional>
#include <utility>
#include <vector>

class Node;

// The daily board game. So far only what others wait for while its dice roll.
class DailyTaskController {
public:
	using Presentation = std::function<void(Node *piece)>; // with the one that walked, if its screen still shows it

	bool isRollingDice() const { return rolling; }
	void startRolling() { rolling = true; }
	void completeRolling(Node *piece)
	{
		rolling = false;
		for(auto &show : std::exchange(rollDiceCompletedCallBacks, {}))
			show(piece);
	}

	std::vector<Presentation> rollDiceCompletedCallBacks;

private:
	bool rolling = false;
};
