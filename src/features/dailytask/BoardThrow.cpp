/*
 * Hides the dice buttons during a throw. begin() stops every action on them, so beginWithTimeout()
 * must call it before starting the timeout.
 */
#include "features/dailytask/BoardThrow.h"
#include "engine/Action.h"
#include "features/dailytask/DailyTaskController.h"

void BoardThrow::beginWithTimeout()
{
	constexpr double TIMEOUT = 10;
	begin();
	diceButtons.run(sequence(wait(TIMEOUT), call([this] { end(); })));
}

void BoardThrow::begin()
{
	boardGameController().beginThrow();
	diceButtons.setVisible(false);
	diceButtons.stopActions();
}

void BoardThrow::end()
{
	boardGameController().endThrowAndRunCallbacks(&piece);
	diceButtons.setVisible(true);
}
