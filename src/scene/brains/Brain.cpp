#include "scene/brains/Brain.h"
#include "battle/fighter/Obj.h"

void Brain::step(double dt)
{
	constexpr double TOLERANCE = 1e-6; // so that thirty frames of 1/60 s count as half a second
	if(!active)
		return;
	passed += dt;
	if(passed < period - TOLERANCE)
		return;
	passed = 0;
	think();
}

std::optional<Rect> Brain::getWalkableArea() const
{
	return self.subArea ? self.subArea : self.actArea;
}
