#pragma once

class Graph;

// Wings. The player wears none yet.
class WingController {
public:
	int get_wing_stren_add() const { return 0; }   // levels that the worn one adds to strengthened equipment
	void load_wing(Graph &figure, int wing) const; // in place of the one before; 0 for none
};
