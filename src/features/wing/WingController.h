#pragma once

// The player's wings. None is worn yet.
class WingController {
public:
	int get_wing_stren_add() const { return 0; } // levels that the worn one adds to strengthened equipment
};
