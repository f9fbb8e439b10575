#pragma once
#include "core/Drops.h"

class Monster;

// What a monster releases while it loses life: items, and with the last of its life also other monsters, its traps.
class Loot {
public:
	explicit Loot(Monster &me) : me(me) {}

	void onLifeLoss(double damage); // call before the monster loses this life
	int guideId = 0; // id of the guide arrow over dropped items; 0 for none

private:
	void dropItems(double damage);
	void createTraps();

	Monster &me;
	DropState dropped;
};
