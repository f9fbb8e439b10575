/*
 * Lets one contestant eat: a BunMeal keeps the time, and the plate and the figure's animation
 * follow it. start() creates the meal, advance() is called for each frame, and stop() discards the
 * meal. A finished meal stays readable until stop(), so the caller can still ask for its timing.
 */
#include "features/eatinggame/BunEater.h"
#include "battle/show/Graph.h"
#include "engine/Action.h"
#include "engine/Sprite.h"

namespace {
constexpr int FIGURES[] = {10001, 10005, 10003}; // figure ids, sorted by career

// Creates the buns from the lowest row upwards. Bun 1 is at the top.
void pileUpBuns(Node &plate)
{
	constexpr int BUNS_IN_ROW[] = {4, 3, 2}; // from below
	constexpr float BUN_DISTANCE = 45, ROW_DISTANCE = 27, LOWEST_Y = 16;
	// Numbers run downwards: 9 to 6 in the lowest row, 5 to 3 above it, then 2 and 1. They become
	// the tags by which start() and takeBun() find the buns.
	int number = BunMeal::BUNS;
	float y = LOWEST_Y;
	for(const int buns : BUNS_IN_ROW) {
		for(int i = 0; i < buns; i++) {
			auto &bun = plate.addNew<Sprite>("buns_bun.png");
			bun.setPosition((i - (buns - 1) / 2.0f) * BUN_DISTANCE, y);
			bun.tag = number;
			number--;
		}
		y += ROW_DISTANCE;
	}
}
}

BunEater::BunEater(const Seat &seat, int career, bool looksLeft) : seat(seat)
{
	pileUpBuns(*seat.plate);
	figure = &seat.figureParent->addNew<Graph>(FIGURES[std::clamp(career, 1, 3) - 1]);
	figure->onAnimationEnd = [figure = figure](const std::string &movement) { figure->restartAnimation(movement); };
	if(looksLeft)
		figure->turnLeft();
	figure->runAnimation("stand");
	figure->loadAnimate();
}

void BunEater::start(double mealSeconds)
{
	meal.emplace(mealSeconds);
	for(int i = 1; i <= BunMeal::BUNS; i++)
		seat.plate->requireChild<Sprite>(i).setVisible(true);
	seat.bite->setVisible(true);
	seat.bite->run(forever(sequence(rotateTo(0.18, 14), rotateTo(0.18, -8))));
	figure->runAnimation("eat1");
	takeBun();
}

void BunEater::takeBun()
{
	seat.plate->requireChild<Sprite>(meal->getCurrentBun()).setVisible(false);
}

bool BunEater::advance(double dt)
{
	constexpr int SECOND_STAGE = 6, LAST_STAGE = 9; // the first bun of each stage; the animation changes there
	if(!isEating())
		return false;

	meal->advance(dt);
	const bool hasEatenBun = meal->startNextBunIfEaten();
	if(!hasEatenBun)
		return false;
	// The current bun is now number 10, which has no sprite, so return before takeBun().
	if(meal->isOver())
		return true;

	if(meal->getCurrentBun() == SECOND_STAGE)
		figure->runAnimation("eat2");
	else if(meal->getCurrentBun() == LAST_STAGE)
		figure->runAnimation("eat3");
	takeBun();
	return true;
}

void BunEater::stop(const char *movement)
{
	seat.bite->stopActions();
	seat.bite->setVisible(false);
	// The eating speed would otherwise carry over to the next movement.
	setSpeed(1);
	figure->runAnimation(movement);
	meal.reset();
}

void BunEater::setSpeed(double factor)
{
	figure->setBoneAnimationSpeedScale(factor);
}
