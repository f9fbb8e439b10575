#pragma once
#include "features/qte/QTEGame.h"
#include <optional>

class Label;
class Sprite;

// A game of catching gold leaves that fall over the night market. WIN_THRESHOLD leaves are enough to win.
class CollectFallen : public QTEGame {
public:
	static constexpr int WIN_THRESHOLD = 10;
	CollectFallen(double seconds, std::function<void(bool won)> onEnded);

	int getCaughtLeaves() const { return caughtLeaves; }

private:
	struct Leaf {
		Sprite *picture;
		double fallStart, turnInterval, lastTurn = 0; // in seconds
		float speed;
		enum { waits, inAir, gone } state = waits;
	};
	void addLeaves();
	void addCounter();
	void updateLeaves(double dt);
	void moveLeaf(Leaf &leaf, double dt);
	void catchLeaf(Leaf &leaf);

	std::vector<Leaf> leaves;
	std::optional<Vec2> finger;
	double time = 0;
	int caughtLeaves = 0;
	Vec2 basket;
	Label *countLabel = nullptr;
};
