#include "core/WallClock.h"
#include <chrono>

double WallClock::now() const
{
	if(testTime)
		return testTime;
	return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double WallClock::steadySeconds() const
{
	if(testTime)
		return testTime;
	timespec since{};
	clock_gettime(CLOCK_BOOTTIME, &since);
	return since.tv_sec + since.tv_nsec * 1e-9;
}

std::tm WallClock::localTime(double seconds)
{
	const std::time_t whole = seconds;
	std::tm parts{};
	localtime_r(&whole, &parts);
	return parts;
}
