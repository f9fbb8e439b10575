#pragma once
#include "features/eatinggame/BunMeal.h"
#include <optional>

class Graph;
class Node;

// One contestant at the table, with a figure, a plate and the bun being eaten.
class BunEater {
public:
	struct Seat {
		Node *figureParent, *plate, *bite;
	};
	BunEater(const Seat &seat, int career, bool looksLeft);

	void start(double mealSeconds); // `mealSeconds`: the time to eat all buns
	void skipAhead(double seconds) { meal->advance(seconds); } // only between start() and stop()
	bool advance(double dt); // true when a bun has been finished
	void stop(const char *movement = "stand");
	void setSpeed(double factor);

	bool isEating() const { return meal && !meal->isOver(); }
	const BunMeal &getMeal() const { return *meal; } // only between start() and stop()

private:
	void takeBun();

	const Seat seat;
	Graph *figure;
	std::optional<BunMeal> meal;
};
