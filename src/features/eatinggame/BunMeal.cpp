#include "features/eatinggame/BunMeal.h"

double BunMeal::getBunEndTime(int bunNumber) const
{
	constexpr double EACH[] = {4, 4, 4, 4, 4, 8, 8, 8, 16}; // seconds per bun in a meal of the default length
	double sum = 0;
	for(int i = 0; i < bunNumber; i++)
		sum += EACH[i] * length / LENGTH;
	return sum;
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
