#pragma once
#include "battle/show/RoleGraph.h"

class DailyTaskMap;
class Label;

// The player's piece. It looks like the hero and walks over the map from cell to cell.
class DailyTaskRole : public RoleGraph {
public:
	static std::shared_ptr<DailyTaskRole> create(DailyTaskMap &map);
	DailyTaskRole(int resId, DailyTaskMap &map);

	void placeOnCell(int newCell);
	void walkToCell(int goal, std::function<void()> onArrived);
	void walkTo(Vec2 destination, Arrival onArrived);
	std::function<void()> onRoundCompleted; // the piece has reached the last cell and goes on to the first one

	// The text above the figure is either a number of cells, which each step reduces by one, or any other text.
	void startCountdown(int cells);
	void setTextAboveFigure(const std::string &newText);

private:
	void countDown();

	DailyTaskMap &map;
	int cell = 0; // 0 before the first cell
	Label *labelCount;
	int cellsLeft = 0; // the number above the figure; 0 if there is none
};
