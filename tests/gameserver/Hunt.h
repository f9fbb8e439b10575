#pragma once

// A player's record in the hunt.
struct HuntRecord {
	int currentGround = 0, huntKey = 0; // ground and key of the current hunt; 0 for none
	int bestPoints = 0; // most points in one hunt
	double cooldownEnd = 0; // when the player may hunt again
};
