/*
 * Links the dice game to the barracks: a chosen side goes out through the controller, and the
 * server's reply comes back as an event, becomes an Outcome and feeds the base class's result
 * display.
 */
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
	keepSubscription(the<Event>().Register(ON_CAMP_GAMBLE_RESULT,
										   [this](const BarracksDicePlayed &reply) { onGambleReply(reply); }));
}

void CampGambleUI::sendBet(int side)
{
	the<CampController>().gamble(soldier.id, side);
}

void CampGambleUI::onGambleReply(const BarracksDicePlayed &reply)
{
	coinsWon = reply.coin;
	Outcome outcome{.won = reply.result == 1, .coin = reply.coin};
	for(const DATA_DATA_POINT &die : reply.points)
		outcome.points.push_back({die.times, die.point});
	onGambleResult(outcome);
}

// The coins wait in coinsWon until the screen goes, so the income effect appears only then.
void CampGambleUI::destroy(bool)
{
	if(coinsWon > 0)
		CampUI::incomeEffect(coinsWon);
}
