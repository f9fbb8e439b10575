#pragma once

// The timing of a meal of nine buns. The last buns take longer; all times scale with the length of the meal.
class BunMeal {
public:
	static constexpr int BUNS = 9;
	static constexpr double LENGTH = 60; // default length in seconds

	explicit BunMeal(double seconds = LENGTH) : length(seconds) {}

	void advance(double seconds) { eaten += seconds; }
	bool startNextBunIfEaten(); // goes on to the next bun and returns true if the current one has been eaten
	int getCurrentBun() const { return bun; } // the current bun, from 1; BUNS + 1 when all are eaten
	bool isOver() const { return bun > BUNS; }
	double getSecondsSinceLastBun() const;

private:
	double getBunEndTime(int bunNumber) const;

	const double length;
	double eaten = 0;
	int bun = 1;
};
