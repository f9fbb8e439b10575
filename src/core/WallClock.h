#pragma once
#include <ctime>
#include <optional>

// The time of the device's clock. Tests set it themselves.
class WallClock {
public:
	double now() const; // seconds since 1970
	// Seconds since a fixed moment, for measuring time spans. This clock also runs while the device sleeps. It doesn't
	// jump when the device's clock is set.
	double steadySeconds() const;
	std::tm localTime() const { return localTime(now()); }
	static std::tm localTime(double seconds);

	void setTime(double seconds) { testTime = seconds; }
	void advance(double seconds) // does nothing unless setTime was called
	{
		if(testTime)
			*testTime += seconds;
	}

private:
	std::optional<double> testTime; // replaces the device's clock
};
