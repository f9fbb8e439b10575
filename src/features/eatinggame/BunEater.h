#pragma once
#include "features/eatinggame/BunMeal.h"
#include <optional>

class Graph;
class Node;

// One of those at the table: his figure, his plate and the bun at his mouth.
class BunEater {
public:
	struct Seat {
		Node *place, *plate, *bite;
	};
	BunEater(const Seat &seat, int career, bool looksLeft);

	void start(double seconds); // that he needs for all
	void hasten(double seconds) { meal->advance(seconds); }
	bool advance(double dt); // whether a bun is eaten up
	void stop(const char *movement = "stand");
	void setSpeed(double factor);

	bool isEating() const { return meal && !meal->isOver(); }
	const BunMeal &getMeal() const { return *meal; }

private:
	void takeBun();

	const Seat seat;
	Graph *figure;
	std::optional<BunMeal> meal;
};
