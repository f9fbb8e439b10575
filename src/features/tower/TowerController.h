#pragma once

// The tower's floors. Nobody climbs them yet.
class TowerController {
public:
	bool checkInTowerBarrier() const { return false; } // a run is on
	int getCurBarrier() const { return 0; }			   // the floor; 0 for none
};
