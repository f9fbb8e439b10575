#pragma once

// A player's record in the hunt: player.its<HuntRecord>().
struct HuntRecord {
	int ground = 0, key = 0; // of the current hunt; ground is 0 for none
	int best = 0; // points
	double rested = 0; // when the player may hunt again
};
