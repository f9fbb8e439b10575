#pragma once

// How the light runs round the wishing pool, from place to place: faster for a second, slower after another, until it
// stays on what was won. Places count from 1.
class WishLight {
public:
	static constexpr int PLACES = 8;
	explicit WishLight(int target) : target(target) {}

	enum Step { rests, hops, stays };
	Step tick(double seconds); // about a hundred times a second

	int place() const { return at; }

private:
	const int target;
	int at = 1;
	double passed = 0, rested = 0, interval = 0.3; // seconds
};
