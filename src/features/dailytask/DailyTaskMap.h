#pragma once
#include "engine/Node.h"
#include "engine/Touch.h"

class TileMap;

// The map of the board game. The player drags it with one finger and zooms it with two.
class DailyTaskMap : public Node {
public:
	static constexpr double PIECE_DEPTH = 2; // depth of the player's piece, in front of the cells' markers
	explicit DailyTaskMap(Size screen);

	Vec2 getCellPos(int cell) const;
	void lightAllCells(std::function<void()> onDone); // lights up all cells at the end of a round
	void scrollIntoView(Vec2 positionOnMap);
	bool isBeingDragged() const { return isDragging; }

private:
	void addMovingObjects();
	void onTouches(const std::vector<Touch> &touches, bool ended);
	void dragWithOneFinger(const Touch &finger);
	void mapMove(Vec2 delta);
	void mapScale(const Touch &finger, const Touch &otherFinger);
	Size scaledSize() const;

	const Size screen;
	const std::shared_ptr<const TileMap> map;
	Vec2 draggedDistance; // how far the finger has moved since it touched the screen
	bool isDragging = false; // stays true after the last touch, until the next one begins
};
