#include "features/camp/CampGambleUI.h"
#include "features/camp/CampController.h"
#include "features/camp/CampEvents.h"
#include "features/camp/CampUI.h"

void CampGambleUI::initUI()
{
	constexpr int STAKE = 5000;
	DiceGamble::initUI();
	node("nodeMenuClose").setVisible(true);
	updateCurWinCoin(STAKE);
	keepSubscription(the<Event>().Register(ON_CAMP_GAMBLE_RESULT, [this](const SCMD45010 &told) { play(told); }));
}

void CampGambleUI::wager(int side)
{
	the<CampController>().gamble(soldier.id, side);
}

void CampGambleUI::play(const SCMD45010 &told)
{
	won = told.coin;
	Outcome outcome{.won = told.result == 1, .coin = told.coin};
	for(const DATA_DATA_POINT &die : told.points)
		outcome.points.push_back({die.times, die.point});
	onGambleResult(outcome);
}

void CampGambleUI::destroy(bool)
{
	if(won > 0)
		CampUI::incomeEffect(won);
}
