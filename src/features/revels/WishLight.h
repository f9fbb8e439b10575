#pragma once

// The motion of the light around the wishing pool. It accelerates for a second, keeps its speed for another, then slows
// down and stops at the prize. Places are numbered from 1.
class WishLight {
public:
	static constexpr int PLACES = 8;
	explicit WishLight(int target) : target(target) {}

	enum Step { rests, hops, stays };
	Step tick(double seconds); // called about a hundred times a second

	int getCurrentPlace() const { return currentPlace; }

private:
	const int target;
	int currentPlace = 1;
	double secondsPassed = 0, secondsAtPlace = 0, interval = 0.3; // seconds
};
