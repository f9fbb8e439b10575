#pragma once
#include "battle/show/RoleGraph.h"
#include "engine/Touch.h"

class Label;
class MenuItem;
class TileMap;
struct RichCellRow;

// The player's piece. Over its head stands how many cells it has yet to walk.
class DailyTaskRole : public RoleGraph {
public:
	static std::shared_ptr<DailyTaskRole> create(); // looks like the hero
	explicit DailyTaskRole(int resId);

	void walkTo(Vec2 to, Arrival there);
	void setCount(const std::string &words);
	void countDown(); // one cell less; a text that is no number stays

private:
	Label *labelCount;
};

// A die that rolls over the screen and lies still on a face.
class DailyTaskDice : public Graph {
public:
	DailyTaskDice(int face, std::function<void()> lies);

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

private:
	const int face;
	std::function<void()> lies;
};

// The country on which the game is played: one drags it with a finger and spreads it with two. On each cell stands what
// it does, and tells of itself when it is tapped.
class DailyTaskMap : public Node {
public:
	explicit DailyTaskMap(Size screen);

	Vec2 getCellPos(int cell) const;
	bool has(int cell) const;
	void refreshBoxes(bool all); // those that are still there, or all anew
	bool openBox(int cell, std::function<void()> opened); // false when there is none
	void lightCells(std::function<void()> then); // a round is over
	void keepInSight(Vec2 place);

private:
	struct Cell {
		MenuItem *marker = nullptr;
		Vec2 at;
		std::shared_ptr<Graph> box;
	};

	void bringToLife();
	void addMarkers();
	void addMarker(const RichCellRow &row);
	Vec2 middleOf(const RichCellRow &row) const;
	void showTip(const RichCellRow &row);
	void touched(const std::vector<Touch> &touches, bool ended);
	Size shownSize() const;
	void mapMove(Vec2 delta);
	void mapScale(const Touch &one, const Touch &other);

	const Size screen;
	const std::shared_ptr<const TileMap> map;
	std::map<int, Cell> cells; // those with a marker
	std::map<int, std::function<void()>> opening;
	Vec2 dragged; // by the finger that is down
	bool drags = false;
};
