#pragma once

class Graph;

// The glow of weapons. The player's own has none yet.
class ShiningWeaponController {
public:
	void load_weapon(Graph &figure, int glow) const; // in place of the one before; 0 for none
};
