#include "scene/brains/Brain.h"

void Brain::step(double dt)
{
	constexpr double CLOSE = 1e-6; // thirty frames of a 60th are half a second
	passed += active ? dt : 0;
	if(!active || passed < period - CLOSE)
		return;
	passed = 0;
	think();
}
