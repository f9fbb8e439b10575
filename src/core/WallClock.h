#pragma once
#include <ctime>

// The time of day, as the device has it. Tests move it by hand.
class WallClock {
public:
	double now() const; // seconds since 1970
	double passed() const; // since some moment: also while the device sleeps, and whatever its clock is set to
	std::tm local() const { return local(now()); }
	static std::tm local(double seconds);

	void set(double seconds) { given = seconds; }
	void advance(double seconds) { given = given ? given + seconds : 0; }

private:
	double given = 0; // 0: the device's own
};
