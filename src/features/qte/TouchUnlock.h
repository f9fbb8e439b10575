#pragma once
#include "features/qte/QTEGame.h"
#include <array>

class Drawing;
class Sprite;

// Three stars that the player has to connect in their order, with a single stroke.
class TouchUnlock : public QTEGame {
public:
	TouchUnlock(double seconds, std::function<void(bool won)> ended);

	static constexpr int STARS = 3;
	const std::array<Vec2, STARS> &stars() const { return places; }
	int reached() const { return next; } // equals STARS once the game is over

private:
	void scatter();
	void touched(Vec2 at);
	void again();
	void drawTrace(Vec2 finger);

	const std::function<void(bool won)> ended;
	std::array<Vec2, STARS> places;
	std::array<Sprite *, STARS> lights{}; // pictures of lit stars, visible once the player has reached them
	Drawing *trace = nullptr;
	int next = 0;
};
