/*
 * Asks the server to compare the player with another one and keeps the latest reply for later
 * reading.
 */
#include "features/role/StrengthCompareCtrl.h"
#include "net/GameSocket.h"

void StrengthCompareCtrl::start()
{
	the<GameSocket>().on<PowerComparison>([this](const PowerComparison &reply) { info = reply; });
}

void StrengthCompareCtrl::requestStrengthInfo(ObjId playerId)
{
	the<GameSocket>().send(RequestPowerComparison{playerId});
}
