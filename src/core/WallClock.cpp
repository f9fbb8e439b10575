#include "core/WallClock.h"
#include <chrono>

double WallClock::now() const
{
	if(given)
		return given;
	return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

std::tm WallClock::local(double seconds)
{
	const std::time_t whole = seconds;
	std::tm parts{};
	localtime_r(&whole, &parts);
	return parts;
}
