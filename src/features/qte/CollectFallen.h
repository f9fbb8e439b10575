#pragma once
#include "features/qte/QTEGame.h"
#include <optional>

class Label;
class Sprite;

// It rains gold leaf on the night market. Whoever catches enough of it has won.
class CollectFallen : public QTEGame {
public:
	static constexpr int WIN_THRESHOLD = 10;
	CollectFallen(double seconds, std::function<void(bool won)> ended);

	int caught() const { return count; }

private:
	struct Leaf {
		Sprite *picture;
		double falls, turns, turned = 0; // seconds
		float speed;
		enum { waits, inAir, gone } state = waits;
	};
	void addLeaves();
	void addCount();
	void advance(double dt);
	void move(Leaf &leaf, double dt);
	void take(Leaf &leaf);

	std::vector<Leaf> leaves;
	std::optional<Vec2> finger;
	double time = 0;
	int count = 0;
	Vec2 basket;
	Label *number = nullptr;
};
