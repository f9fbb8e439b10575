/*
 * Advances an automatic fight by one small step per call until a sign of victory is on the screen.
 * `lostBarrier` connects the calls: a defeat stores the barrier there, and once the hero is free
 * in town, it is entered again and the field is cleared.
 */
#include "client/FightCommand.h"
#include "client/ScriptTools.h"
#include "engine/Input.h"
#include "features/dungeon/DungeonController.h"
#include "features/qte/QTEController.h"
#include "scene/BattleCourse.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/Screens.h"
#include <stdexcept>

namespace {
bool isFightWon()
{
	const auto &screens = the<Screens>();
	return screens.findScreen("DungeonResultUI") || screens.findScreen("DemonAccountUI") ||
		   findVisibleNode("sprWinState");
}
}

void startAutoBattle()
{
	MainRole *hero = the<Game>().getMainRole();
	const bool isFighting =
		canHeroAct() && !the<BattleOutcome>().isPassed() && !the<BattleCourse>().isPendingNextDungeon();
	if(isFighting && hero && hero->attr.hp > 0 && !hero->brain->isActive())
		hero->brain->start();
}

bool FinishingBlow::update()
{
	constexpr const char *ATTACK_BUTTON = "buttonB";
	// A pressed button is still released after the event has ended. Otherwise, the calls press and
	// release in turn.
	if(!isPressed && !the<QTEController>().isFinishingMoveActive())
		return false;
	isPressed = !isPressed;
	if(isPressed)
		the<Input>().padDown(ATTACK_BUTTON);
	else
		the<Input>().padUp(ATTACK_BUTTON);
	return true;
}

bool FightCommand::operator()(const std::string &)
{
	skipStory();
	finishingBlow.update();
	if(isFightWon()) {
		defeatsInARow = 0;
		return true;
	}

	if(the<Screens>().findScreen("DungeonFailUI")) {
		onDefeat();
	} else if(!the<Game>().isTown()) {
		startAutoBattle();
	} else if(lostBarrier && isHeroFreeInTown()) {
		the<DungeonController>().enterDungeon(lostBarrier, 1);
		lostBarrier = 0;
	}
	return false;
}

void FightCommand::onDefeat()
{
	constexpr int MAX_DEFEATS = 3;
	// The defeat screen may still be there at the next call. The stored barrier keeps the same
	// defeat from being counted twice.
	if(!lostBarrier) {
		lostBarrier = the<DungeonController>().getCurBarrier();
		if(lostBarrier)
			defeatsInARow++;
		// Defeats 1 and 2 lead back to the barrier, and the third throws. A defeat without a
		// current barrier throws at once, as there is nothing to enter again.
		if(!lostBarrier || defeatsInARow == MAX_DEFEATS)
			throw std::runtime_error("the hero has lost");
	}
	pressContinue("btnContinue");
}
