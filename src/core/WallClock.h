#pragma once
#include <ctime>

// The time of the device's clock. Tests set it themselves.
class WallClock {
public:
	double now() const; // seconds since 1970
	// Seconds since a fixed moment, for measuring time spans. This clock also runs while the device sleeps. It doesn't
	// jump when the device's clock is set.
	double passed() const;
	std::tm local() const { return local(now()); }
	static std::tm local(double seconds);

	void set(double seconds) { given = seconds; }
	void advance(double seconds) { given = given ? given + seconds : 0; }

private:
	double given = 0; // 0 for the device's clock
};
