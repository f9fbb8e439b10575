#include "features/revels/WishLight.h"

WishLight::Step WishLight::tick(double seconds)
{
	constexpr double FAST = 1, SLOWER = 2, ENDS = 3, SHORTEST = 0.01, LONGEST = 0.3;
	passed += seconds;
	if(passed < FAST && interval > SHORTEST)
		interval -= LONGEST * seconds;
	else if(passed > FAST && passed < SLOWER)
		interval = SHORTEST;
	else if(passed > SLOWER && interval < LONGEST)
		interval += LONGEST * seconds;
	rested += seconds;
	if(rested < interval)
		return rests;
	rested = 0;
	at = at % PLACES + 1;
	return passed > ENDS && interval >= LONGEST && at == target ? stays : hops;
}
