#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "net/GameSocket.h"
#include "ui/Screens.h"

void RoleController::start()
{
	the<GameSocket>().on<SCMD13041>([this](const SCMD13041 &figures) {
		stamina = figures;
		the<Screens>().finishPullCmd(13041);
		the<Event>().Trigger(FINISH_PULL_PS_DATA, figures);
	});
}

void RoleController::request_buy_ps_remain_times()
{
	the<GameSocket>().send(CCMD13041());
}

void RoleController::store(const SCMD13000 &record)
{
	static_cast<DATA_GEN_ATTR &>(role) = record.ga;
	static_cast<DATA_BATTLE_ATTR &>(role) = record.ba;
}

void RoleController::openNewFunction(int function)
{
	open.insert(function);
	fresh.insert(function);
}
