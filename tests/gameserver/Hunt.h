#pragma once

// A player's record in the hunt.
struct HuntRecord {
	int ground = 0, key = 0; // ground and key of the current hunt; 0 for none
	int best = 0; // most points in one hunt
	double rested = 0; // when the player may hunt again
};
