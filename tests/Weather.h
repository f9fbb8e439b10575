#pragma once
#include "engine/Geometry.h"

// The conditions under which all tests run: window size, connection, date and time zone. `WEATHER=hd ./check` chooses
// others. A test that needs certain conditions sets them itself, by its window, `setLatency` or the WallClock.
struct Weather {
	const char *name = "usual";
	Size window{1136, 640}; // in pixels
	double latency = 0; // extra seconds until the server's answer arrives
	double startTime = 1700000000; // a Tuesday, 22:13 UTC
	const char *timeZone = "UTC";
};

const Weather &weather();
