#include "gameserver/Days.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
}

void Days::last(double minutes)
{
	begin = now();
	since = the<WallClock>().now();
	pace = DAY / (minutes * MINUTE);
}

int Days::today() const
{
	constexpr int UNTIL_1970 = 25567;
	std::tm date = this->date();
	return UNTIL_1970 + timegm(&date) / DAY;
}

double Days::hour() const
{
	return HOUR / pace;
}

double Days::until(int hour, int minute) const
{
	const std::tm date = this->date();
	const int left = (hour - date.tm_hour) * HOUR + (minute - date.tm_min) * MINUTE - date.tm_sec;
	return (left > 0 ? left : left + DAY) / pace;
}

int secondsUntil(double time)
{
	return std::ceil(std::max(0.0, time - now()));
}
