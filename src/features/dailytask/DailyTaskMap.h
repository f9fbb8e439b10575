#pragma once
#include "battle/show/RoleGraph.h"
#include "engine/Touch.h"

class Label;
class MenuItem;
class TileMap;
struct RichCellRow;

// The player's piece. A number over its head shows how many cells are left to walk.
class DailyTaskRole : public RoleGraph {
public:
	static std::shared_ptr<DailyTaskRole> create(); // looks like the hero
	explicit DailyTaskRole(int resId);

	void walkTo(Vec2 destination, Arrival onArrived);
	void setTextAboveFigure(const std::string &newText); // replaces the number
	void startCountdown(int cells); // shows how many cells are left to walk
	void countDown(); // subtracts one cell, if a number is shown

private:
	Label *labelCount;
	int cellsLeft = 0; // the number on display; 0 if there is none
};

// A die that rolls over the screen and stops with this face up.
class DailyTaskDice : public Graph {
public:
	DailyTaskDice(int face, std::function<void()> onStopped);

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

private:
	const int face;
	std::function<void()> onStopped;
};

std::string getCityFrame(int city); // the picture of a city of the board game

// The map of the board game. The player drags it with one finger and zooms it with two. Each cell has a marker that
// explains the cell when it is tapped.
class DailyTaskMap : public Node {
public:
	static constexpr double PIECE_DEPTH = 2; // depth of the player's piece, in front of the cells' markers
	explicit DailyTaskMap(Size screen);

	Vec2 getCellPos(int cell) const;
	bool hasCell(int cell) const;
	enum ShownBoxes { closedBoxes, allBoxes }; // `allBoxes` also closes the opened ones again, for a new round
	void refreshBoxes(ShownBoxes shownBoxes);
	bool openBox(int cell, std::function<void()> onOpened); // returns false if the cell has no closed box
	void lightAllCells(std::function<void()> onDone); // lights up all cells at the end of a round
	void scrollIntoView(Vec2 positionOnMap);

private:
	struct Cell {
		MenuItem *marker = nullptr;
		Vec2 position;
		std::shared_ptr<Graph> box; // null if the cell has no closed box
	};

	void addMovingObjects();
	void addCellMarkers();
	void addCellMarker(const RichCellRow &row);
	Vec2 getMarkedPosition(const RichCellRow &row) const;
	void showCellTip(const RichCellRow &row);
	void onTouches(const std::vector<Touch> &touches, bool ended);
	Size scaledSize() const;
	void mapMove(Vec2 delta);
	void mapScale(const Touch &finger, const Touch &otherFinger);

	const Size screen;
	const std::shared_ptr<const TileMap> map;
	std::map<int, Cell> cells; // only cells with a marker
	std::map<int, std::function<void()>> onBoxOpened;
	Vec2 draggedDistance; // how far the finger has moved since it touched the screen
	bool isDragging = false;
};
