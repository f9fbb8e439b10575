#pragma once
#include "engine/Geometry.h"

// What surrounds the tests' players: `WEATHER=hd ./check` lets all of them play in another one. A test that needs
// something else says so itself, by its window, `slowLine` or the WallClock.
struct Weather {
	const char *name = "usual";
	Size window{1136, 640}; // in pixels
	double line = 0; // seconds until an answer is there, beyond the next frame
	double begins = 1700000000; // a Tuesday evening, 22:13 in Greenwich
	const char *zone = "UTC";
};

const Weather &weather();
