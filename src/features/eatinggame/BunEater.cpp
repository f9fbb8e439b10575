#include "features/eatinggame/BunEater.h"
#include "battle/show/Graph.h"
#include "engine/Action.h"
#include "engine/Sprite.h"

namespace {
constexpr int FIGURES[] = {10001, 10005, 10003}; // figure ids, sorted by career

// Creates the buns from the lowest row upwards. Bun 1 is at the top.
void pileUpBuns(Node &plate)
{
	constexpr int ROWS[] = {4, 3, 2};
	constexpr float WIDE = 45, HIGH = 27, LOWEST = 16;
	int number = BunMeal::BUNS;
	for(int row = 0; row < 3; row++)
		for(int i = 0; i < ROWS[row]; i++) {
			auto &bun = plate.addNew<Sprite>("buns_bun.png");
			bun.setPosition((i - (ROWS[row] - 1) / 2.0f) * WIDE, LOWEST + row * HIGH);
			bun.tag = number--;
		}
}
}

BunEater::BunEater(const Seat &seat, int career, bool looksLeft) : seat(seat)
{
	pileUpBuns(*seat.plate);
	figure = &seat.place->addNew<Graph>(FIGURES[std::clamp(career, 1, 3) - 1]);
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
	if(!meal->startNextBunIfEaten())
		return false;
	if(meal->isOver())
		return true;
	if(meal->getCurrentBun() == SECOND_STAGE || meal->getCurrentBun() == LAST_STAGE)
		figure->runAnimation(meal->getCurrentBun() == LAST_STAGE ? "eat3" : "eat2");
	takeBun();
	return true;
}

void BunEater::stop(const char *movement)
{
	seat.bite->stopActions();
	seat.bite->setVisible(false);
	setSpeed(1);
	figure->runAnimation(movement);
	meal.reset();
}

void BunEater::setSpeed(double factor)
{
	figure->setBoneAnimationSpeedScale(factor);
}
