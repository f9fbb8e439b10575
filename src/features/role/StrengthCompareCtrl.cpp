#include "features/role/StrengthCompareCtrl.h"
#include "net/GameSocket.h"

void StrengthCompareCtrl::start()
{
	the<GameSocket>().on<SCMD13003>([this](const SCMD13003 &reply) { info = reply; });
}

void StrengthCompareCtrl::requestStrengthInfo(ObjId playerId)
{
	the<GameSocket>().send(CCMD13003{playerId});
}
