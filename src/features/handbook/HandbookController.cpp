#include "features/handbook/HandbookController.h"
#include "features/handbook/HandbookUI.h"
#include "net/GameSocket.h"

void HandbookController::start()
{
	the<Screens>().registerScreen<HandbookUI>();
	the<GameSocket>().on<SCMD13005>([this](const SCMD13005 &reply) { told = reply; });
}

void HandbookController::requestHandbookInfo()
{
	the<GameSocket>().send(CCMD13005{});
}

const DATA_HANDBOOK_INFO *HandbookController::getHandbookPowerInfoById(int index) const
{
	const auto it = std::find_if(told.info.begin(), told.info.end(), [&](auto &info) { return info.index == index; });
	return it == told.info.end() ? nullptr : &*it;
}
