#pragma once

// Nine buns on a plate, each of the last ones larger. Whoever needs a length of time for all eats up each at its
// moment.
class BunMeal {
public:
	static constexpr int BUNS = 9;
	static constexpr double LENGTH = 60; // seconds, at the usual pace

	explicit BunMeal(double seconds = LENGTH) : length(seconds) {}

	void advance(double seconds) { eaten += seconds; }
	bool finishesBun(); // whether the one at hand is eaten up; at most one each time it is asked
	int getBun() const { return bun; } // at hand, from 1; one more than there are when all is eaten
	bool isOver() const { return bun > BUNS; }
	double surplus() const; // seconds since the one before was eaten up

private:
	double endOf(int number) const;

	const double length;
	double eaten = 0;
	int bun = 1;
};
