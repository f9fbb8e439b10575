/*
 * Chooses the conditions for all tests once per process, on the first call of weather(), from the
 * WEATHER environment variable. Unset or empty means the usual ones; an unknown name prints the
 * valid names to stderr and ends the process with status 2.
 */
#include "Weather.h"
#include <cstdio>
#include <cstdlib>
#include <string_view>

namespace {
// POSIX time zones count the other way round: "CST-8" is eight hours ahead of UTC.
constexpr Weather USUAL, WEATHERS[]{
							 USUAL,
							 {.name = "hd", .window = {1920, 1080}},
							 {.name = "tablet", .window = {1024, 768}},
							 {.name = "phone", .window = {2340, 1080}},
							 {.name = "slow", .latency = 0.3},
							 {.name = "slower", .latency = 1.5},
							 {.name = "newyear", .startTime = 1735689480}, // Tuesday, 31 December, 23:58
							 {.name = "sunday", .startTime = 1700438280}, // 23:58
							 {.name = "leapday", .startTime = 1709244800}, // 29 February
							 {.name = "east", .timeZone = "CST-8"},
							 {.name = "west", .timeZone = "EST5EDT,M3.2.0,M11.1.0"},
						 };

const Weather &chooseWeather()
{
	const char *wanted = std::getenv("WEATHER");
	if(!wanted || !*wanted)
		return USUAL;
	for(auto &it : WEATHERS)
		if(std::string_view(wanted) == it.name)
			return it;
	std::fprintf(stderr, "there is no weather named %s, but:", wanted);
	for(auto &it : WEATHERS)
		std::fprintf(stderr, " %s", it.name);
	std::fprintf(stderr, "\n");
	std::exit(2);
}
}

const Weather &weather()
{
	static const Weather &chosen = chooseWeather();
	return chosen;
}
