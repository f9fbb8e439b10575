#include "features/role/StrengthCompareCtrl.h"
#include "features/role/StrengthCompareUI.h"
#include "net/GameSocket.h"

void StrengthCompareCtrl::start()
{
	the<Screens>().enter<StrengthCompareUI>();
	the<GameSocket>().on<SCMD13003>([this](const SCMD13003 &reply) { info = reply; });
}

void StrengthCompareCtrl::requestStrengthInfo(ObjId player)
{
	the<GameSocket>().send(CCMD13003{player});
}
