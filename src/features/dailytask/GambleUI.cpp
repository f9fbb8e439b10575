/*
 * Connects the dice bet to the board game: the bet goes out through DailyTaskController, and the
 * reply comes back as BoardBetPlaced.
 */
#include "features/dailytask/GambleUI.h"
#include "core/MultiLang.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskUI.h"
#include "net/GameSocket.h"

GambleUI::GambleUI() : Screen(text("daily_task.tips_name_4")) {}

void GambleUI::initUI()
{
	DiceGamble::initUI();
	keepSubscription(the<GameSocket>().subscribeTo<BoardBetPlaced>([this](const BoardBetPlaced &result) {
		const bool isRefused = result.ret != 0;
		if(isRefused)
			onBetRefused();
		else
			onGambleResult({result.result == 1, result.points, result.coin});
	}));
}

void GambleUI::sendBet(int side)
{
	the<DailyTaskController>().wagerSmallOrBig(side);
}

void GambleUI::destroy(bool)
{
	// The throw that led to this cell ends with the screen, whether or not the player has bet.
	DailyTaskUI::rollDiceEventCompleted();
}
