/*
 * Reads the device's clocks. While a test time is set, now and steadySeconds both return it
 * instead, so tests control dates and time spans together.
 */
#include "core/WallClock.h"
#include <chrono>

double WallClock::now() const
{
	if(testTime)
		return *testTime;
	return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double WallClock::steadySeconds() const
{
	if(testTime)
		return *testTime;
	timespec sinceBoot{}; // of the device
	clock_gettime(CLOCK_BOOTTIME, &sinceBoot);
	return sinceBoot.tv_sec + sinceBoot.tv_nsec * 1e-9;
}

std::tm WallClock::localTime(double seconds)
{
	const std::time_t wholeSeconds = seconds;
	std::tm result{};
	localtime_r(&wholeSeconds, &result);
	return result;
}
