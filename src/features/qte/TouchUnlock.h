#pragma once
#include "features/qte/QTEGame.h"
#include <array>

class Drawing;
class Sprite;

// Three stars that the player has to connect in their order, with a single stroke.
class TouchUnlock : public QTEGame {
public:
	TouchUnlock(double seconds, std::function<void(bool won)> onEnded);

	static constexpr int STARS = 3;
	const std::array<Vec2, STARS> &getStarPositions() const { return starPositions; }
	int countReachedStars() const { return nextStar; }

private:
	void placeStars();
	bool isTooNearToEarlierStar(int star) const;
	void onTouchMoved(Vec2 position);
	void resetReachedStars();
	void drawTrace(Vec2 fingerPosition);

	const std::function<void(bool won)> endCallback;
	std::array<Vec2, STARS> starPositions;
	std::array<Sprite *, STARS> litStars{}; // pictures of lit stars, visible once the player has reached them
	Drawing *trace = nullptr;
	int nextStar = 0;
	bool isOver = false;
};
