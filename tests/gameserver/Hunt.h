#pragma once

// How somebody hunts: player.its<HuntRecord>().
struct HuntRecord {
	int ground = 0, key = 0; // of the hunt that is on; no ground for none
	int best = 0; // points
	double rested = 0; // when he may hunt again
};
