#include "features/revels/WishLight.h"

WishLight::Step WishLight::tick(double seconds)
{
	constexpr double FAST = 1, SLOWER = 2, ENDS = 3, SHORTEST = 0.01, LONGEST = 0.3;
	secondsPassed += seconds;
	if(secondsPassed < FAST && interval > SHORTEST)
		interval -= LONGEST * seconds;
	else if(secondsPassed > FAST && secondsPassed < SLOWER)
		interval = SHORTEST;
	else if(secondsPassed > SLOWER && interval < LONGEST)
		interval += LONGEST * seconds;
	secondsAtPlace += seconds;
	if(secondsAtPlace < interval)
		return rests;
	secondsAtPlace = 0;
	currentPlace = currentPlace % PLACES + 1;
	return secondsPassed > ENDS && interval >= LONGEST && currentPlace == target ? stays : hops;
}
