#include "features/eatinggame/BunMeal.h"

double BunMeal::endOf(int number) const
{
	constexpr double EACH[] = {4, 4, 4, 4, 4, 8, 8, 8, 16}; // seconds per bun in a meal of the default length
	double sum = 0;
	for(int i = 0; i < number; i++)
		sum += EACH[i] * length / LENGTH;
	return sum;
}

bool BunMeal::finishesBun()
{
	if(isOver() || eaten <= endOf(bun))
		return false;
	bun++;
	return true;
}

double BunMeal::surplus() const
{
	return eaten - endOf(bun - 1);
}
