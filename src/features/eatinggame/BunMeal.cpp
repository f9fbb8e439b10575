/*
 * Compares the time eaten with the scaled end of each bun. In a 30-second meal, bun 1 ends after 2
 * seconds and bun 6 after 14.
 */
#include "features/eatinggame/BunMeal.h"

double BunMeal::getBunEndTime(int bunNumber) const
{
	constexpr double SECONDS_PER_BUN[] = {4, 4, 4, 4, 4, 8, 8, 8, 16}; // in a meal of the default length
	double endTime = 0;
	for(int i = 0; i < bunNumber; i++)
		endTime += SECONDS_PER_BUN[i] * length / LENGTH;
	return endTime;
}

bool BunMeal::startNextBunIfEaten()
{
	if(isOver() || eaten <= getBunEndTime(bun))
		return false;
	bun++;
	return true;
}

double BunMeal::getSecondsSinceLastBun() const
{
	return eaten - getBunEndTime(bun - 1);
}
